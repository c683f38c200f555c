import { documentFiles } from './documentFiles.node';

export { dropPicked, textPieces } from './backupFiles.web';

const FOLDER = 'file:///data/user/0/shop/cache/exports/';

export async function exportBackupToFile(
  name: string,
  fill: (write: (text: string) => Promise<void>) => Promise<void>,
): Promise<null> {
  const pieces: string[] = [];
  await fill(async (text) => void pieces.push(text));
  documentFiles.set(FOLDER + name, new Blob(pieces));
  return null;
}

export async function removeOldExports(): Promise<null> {
  for (const address of documentFiles.keys()) if (address.startsWith(FOLDER)) documentFiles.delete(address);
  return null;
}
