import { documentFolder } from '@/platform/documentFiles';
import { documentFiles } from '@/platform/documentFiles.node';

/** Kept files are fetched from here, without a session: an image element sends none. */
const STORAGE = '/storage/';

/** Where a file that was kept at a device's address is fetched from the server. */
export function storagePath(address: string): string {
  return address.replace(documentFolder, STORAGE);
}

/** The local backend names its files by their place on a device; a browser gets them from the server. */
export function withServerAddresses(reply: string, server: string): string {
  return reply.replaceAll(documentFolder, `${server}${STORAGE}`);
}

export function storedFile(url: string): Blob | null {
  if (!url.startsWith(STORAGE)) return null;
  return documentFiles.get(documentFolder + url.slice(STORAGE.length)) ?? null;
}
