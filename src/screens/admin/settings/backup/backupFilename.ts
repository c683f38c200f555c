/** Uses the device's own clock, which its owner goes by when looking for the file. */
export function backupFilename(now = new Date()): string {
  const date = [now.getFullYear(), twoDigits(now.getMonth() + 1), twoDigits(now.getDate())].join('');
  return `quorvel-mirelund-backup-${date}-${twoDigits(now.getHours())}${twoDigits(now.getMinutes())}.json`;
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0');
}
