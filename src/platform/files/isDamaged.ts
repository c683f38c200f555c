/**
 * Whether SQLite has reported a damaged database. On Android, it also refuses to write into one as if it were read-only,
 * once the connection has met a damaged page.
 */
export function isDamaged(error: unknown): boolean {
  return /disk image is malformed|file is not a database|readonly database/.test(String(error));
}

/** Whether a database can't be opened any more, because it is damaged or its key is lost. */
export function isUnreadable(error: unknown): boolean {
  return isDamaged(error) || /cannot be unlocked with the stored key/.test(String(error));
}
