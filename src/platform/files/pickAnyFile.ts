import { getDocumentAsync, type DocumentPickerOptions } from 'expo-document-picker';
import { copyAsync } from 'expo-file-system/legacy';

import { dropPicked, filePassing, orSayLater } from './backupFiles';
import type { PickedFile } from './documentFiles';
import { inWords } from './storageError';

/** Lets the user choose any file: chats and e-mail often drop a file's type. Null when they choose none. */
export async function pickAnyFile(): Promise<PickedFile | null> {
  const picked = await pickDocument({});
  return picked ? copyPicked(picked.uri) : null;
}

/** Where the chosen file lies. */
export async function pickDocument(options: DocumentPickerOptions) {
  const pick = () => getDocumentAsync({ ...options, copyToCacheDirectory: false });
  const { assets } = await orSayLater('The file wasn’t read. Choose it again.', pick);
  return assets?.[0];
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
