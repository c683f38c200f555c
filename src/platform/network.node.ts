/** Tests cut the line at their requests. */
export function watchNetwork(): () => void {
  return () => {};
}
