import { getDocumentAsync } from 'expo-document-picker';
import { copyAsync } from 'expo-file-system/legacy';

import { dropPicked, filePassing } from './backupFiles';
import type { PickedFile } from './documentFiles';
import { inWords } from './storageError';

/** Lets the user choose any file: chats and e-mail often drop a file's type. Null when they choose none. */
export async function pickAnyFile(): Promise<PickedFile | null> {
  const [picked] = (await getDocumentAsync({ copyToCacheDirectory: false })).assets ?? [];
  return picked ? copyPicked(picked.uri) : null;
}

/** Copies a picked file. The picker's own way to do it would hold up the screen for as long as that takes. */
export async function copyPicked(from: string, ending = ''): Promise<PickedFile> {
  const copy = { uri: filePassing(`picked-${Date.now()}${ending}`).uri, blob: null };
  try {
    await inWords('Could not read the selected file.', () => copyAsync({ from, to: copy.uri }));
  } catch (error) {
    await dropPicked(copy);
    throw error;
  }
  return copy;
}
