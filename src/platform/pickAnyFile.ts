import { getDocumentAsync } from 'expo-document-picker';
import { copyAsync } from 'expo-file-system/legacy';

import { dropPicked, filePassing } from './backupFiles';
import type { PickedFile } from './documentFiles';
import { inWords } from './storageError';

/**
 * Lets the user choose any file, however large: chats and e-mail often drop a file's type. The picker's own way to copy
 * it would hold up the screen for as long as that takes. Null when they choose none.
 */
export async function pickAnyFile(): Promise<PickedFile | null> {
  const [picked] = (await getDocumentAsync({ copyToCacheDirectory: false })).assets ?? [];
  if (!picked) return null;
  const copy = { uri: filePassing(`picked-${Date.now()}`).uri, blob: null };
  try {
    await inWords('Could not read the selected file.', () => copyAsync({ from: picked.uri, to: copy.uri }));
  } catch (error) {
    await dropPicked(copy);
    throw error;
  }
  return copy;
}
