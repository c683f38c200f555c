import { getFileStore, type StoredFile } from './fileStore';
import type { FilePart } from './forms';
import { invalid } from './replies';

/** What every screen and printer shows; some Android apps have a name of their own for the first. */
const TYPES: ReadonlySet<string | null> = new Set(['image/jpeg', 'image/jpg', 'image/png', 'image/webp']);

/** Keeps an uploaded picture, or refuses it at its field. On Android its size shows only when it is copied. */
export async function keepPicture(
  folder: 'logo' | 'receipts',
  file: FilePart,
  { field, name, kilobytes }: { field: string; name: string; kilobytes: number },
): Promise<StoredFile> {
  const refuseLarge = (bytes: number) => {
    if (bytes > kilobytes * 1024) invalid(field, `The ${name} may not be greater than ${kilobytes} kilobytes.`);
  };
  if (!file.type?.startsWith('image/')) invalid(field, `The ${name} must be an image.`);
  if (!TYPES.has(file.type)) invalid(field, `The ${name} must be an image in JPG, PNG or WebP.`);
  refuseLarge(file.blob?.size ?? 0);

  const stored = await getFileStore().save(folder, file);
  try {
    refuseLarge(stored.size);
    return stored;
  } catch (error) {
    await getFileStore().remove(stored.path);
    throw error;
  }
}
