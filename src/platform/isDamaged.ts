/** Whether bytes of a database were changed, in the words of SQLite. */
export function isDamaged(error: unknown): boolean {
  return /disk image is malformed|file is not a database/.test(String(error));
}
