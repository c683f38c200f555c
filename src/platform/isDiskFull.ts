/** Whether something did not fit, in the words of SQLite, of Android or of a browser. */
export function isDiskFull(error: unknown): boolean {
  return /database or disk is full|ENOSPC|No space left on device|QuotaExceeded/.test(String(error));
}
