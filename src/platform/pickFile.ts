import { getDocumentAsync } from 'expo-document-picker';

import type { NamedFile } from './fileForm';
import { copyPicked } from './pickAnyFile';

/** Lets the user choose a file of these MIME types. Null when they choose none. */
export async function pickFile(types: string[]): Promise<NamedFile | null> {
  const [picked] = (await getDocumentAsync({ type: types, copyToCacheDirectory: false })).assets ?? [];
  if (!picked) return null;
  const { name, mimeType, size, uri } = picked;
  return { name, type: mimeType || null, size, ...(await copyPicked(uri, /\.\w+$/.exec(name)?.[0])) };
}
