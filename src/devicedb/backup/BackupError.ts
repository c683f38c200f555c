/** Why a backup, a restore or an erase was refused, in words for the owner. */
export class BackupError extends Error {
  override name = 'BackupError';
}
