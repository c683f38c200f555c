/** Whether bytes of a database were changed, in the words of SQLite. */
export function isDamaged(error: unknown): boolean {
  return /disk image is malformed|file is not a database/.test(String(error));
}

/** Whether nothing of a database can be read any more: it is damaged, or its key is lost. */
export function isUnreadable(error: unknown): boolean {
  return isDamaged(error) || /cannot be unlocked with the stored key/.test(String(error));
}
