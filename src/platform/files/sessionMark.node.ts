let isMarked = false;

export function isSessionMarked(): boolean {
  return isMarked;
}

export function markSession(): void {
  isMarked = true;
}

export function clearSessionMark(): void {
  isMarked = false;
}
