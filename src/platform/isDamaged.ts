/** Whether SQLite has reported a damaged database. */
export function isDamaged(error: unknown): boolean {
  return /disk image is malformed|file is not a database/.test(String(error));
}

/** Whether a database can't be opened any more, because it is damaged or its key is lost. */
export function isUnreadable(error: unknown): boolean {
  return isDamaged(error) || /cannot be unlocked with the stored key/.test(String(error));
}
