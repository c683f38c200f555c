import { firstBytes } from '@/platform/documentFiles';

import { getFileStore, type StoredFile } from './fileStore';
import type { FilePart } from './forms';
import { invalid } from './replies';

/** How JPG, PNG and WebP begin: what every screen and printer shows. */
const BEGINNINGS = [/^\xff\xd8\xff/, /^\x89PNG\r\n/, /^RIFF[^]{4}WEBP/];

/**
 * Keeps an uploaded picture, or refuses it at its field. Names and types can be wrong, so its contents count. On Android
 * these and its size show only when it is copied.
 */
export async function keepPicture(
  folder: 'logo' | 'receipts',
  file: FilePart,
  { field, name, kilobytes }: { field: string; name: string; kilobytes: number },
): Promise<StoredFile> {
  const refuseLarge = (bytes: number) => {
    if (bytes > kilobytes * 1024) invalid(field, `The ${name} may not be greater than ${kilobytes} kilobytes.`);
  };
  if (!file.type?.startsWith('image/')) invalid(field, `The ${name} must be an image.`);
  refuseLarge(file.blob?.size ?? 0);

  const stored = await getFileStore().save(folder, file);
  try {
    refuseLarge(stored.size);
    const beginning = String.fromCharCode(...(await firstBytes(stored.path, 12)));
    if (!BEGINNINGS.some((known) => known.test(beginning))) {
      invalid(field, `The ${name} must be an image in JPG, PNG or WebP.`);
    }
    return stored;
  } catch (error) {
    await getFileStore().remove(stored.path);
    throw error;
  }
}
