/** Whether a database can't be read any more: bytes of it were changed, or no key fits. In the words of SQLite and of ours. */
export function isDamaged(error: unknown): boolean {
  return /disk image is malformed|file is not a database|cannot be unlocked/.test(String(error));
}
