/** Browsers keep files no better than secrets. */
export function isSessionMarked(): boolean {
  return true;
}

export function markSession(): void {}

export function clearSessionMark(): void {}
