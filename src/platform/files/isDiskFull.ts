/**
 * Whether something did not fit, in the words of SQLite, of Android or of a browser. When there is no room for a folder,
 * the file library doesn't say why it "could not be created".
 */
export function isDiskFull(error: unknown): boolean {
  return /database or disk is full|ENOSPC|No space left on device|could not be created|QuotaExceeded/.test(
    String(error),
  );
}
