import type { NamedFile } from './fileForm';
import { copyPicked, pickDocument } from './pickAnyFile';

/** Lets the user choose a file of these MIME types. Null when they choose none. */
export async function pickFile(types: string[]): Promise<NamedFile | null> {
  const picked = await pickDocument({ type: types });
  if (!picked) return null;
  const { name, mimeType, size, uri } = picked;
  return { name, type: mimeType || null, size, ...(await copyPicked(uri, /\.\w+$/.exec(name)?.[0])) };
}
