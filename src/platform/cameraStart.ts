/** Android's camera stops with its view. */
export function watchCameraStart(): () => void {
  return () => {};
}
