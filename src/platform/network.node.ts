/** Tests cut the connection at their requests. */
export function watchNetwork(): () => void {
  return () => {};
}
