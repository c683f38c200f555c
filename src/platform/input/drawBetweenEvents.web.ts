/** Browsers do so anyway. */
export function drawBetweenEvents(): void {}

export function DrawTyped() {
  return null;
}
