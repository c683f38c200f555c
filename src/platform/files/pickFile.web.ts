import { getDocumentAsync } from 'expo-document-picker';

import type { NamedFile } from './fileForm';

/** Lets the user choose a file of these MIME types. Null when they choose none. */
export async function pickFile(types: string[]): Promise<NamedFile | null> {
  const [picked] = (await getDocumentAsync({ type: types, copyToCacheDirectory: true })).assets ?? [];
  if (!picked) return null;
  const { name, mimeType, size, uri, file = null } = picked;
  return { name, type: mimeType || null, size, uri: file ? null : uri, blob: file };
}
