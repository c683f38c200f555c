import type { PickedFile } from './documentFiles';
import { fillPrivateFile, locate } from './privateFiles.web';
import { inWords } from './storageError';
import { fromBase64, toBase64 } from './toBase64';

// The browser's private storage under addresses like Android's. No page can open them: `imageSource` reads the file.
export const documentFolder = 'file:///';

export async function keepFile({ blob }: PickedFile, address: string): Promise<number | null> {
  if (blob === null) return null;
  await inWords('The file could not be saved.', () => fillPrivateFile(pathOf(address), (write) => write(blob)));
  return blob.size;
}

export async function keepBase64(base64: string, address: string): Promise<void> {
  await keepFile({ uri: null, blob: new Blob([fromBase64(base64)]) }, address);
}

/** The addresses of the files that lie right in a folder. */
export async function listFiles(address: string): Promise<string[]> {
  const { folder } = await locate(pathOf(address));
  const files: string[] = [];
  for await (const entry of folder.values()) if (entry.kind === 'file') files.push(`${address}${entry.name}`);
  return files;
}

export async function removeFile(address: string): Promise<void> {
  const { folder, name } = await locate(pathOf(address));
  await folder.removeEntry(name);
}

export async function imageSource(address: string): Promise<string> {
  return address.startsWith(documentFolder) ? URL.createObjectURL(await openFile(address)) : address;
}

export async function fileBase64(address: string): Promise<string> {
  const file = await openFile(address);
  return toBase64(new Uint8Array(await file.arrayBuffer()));
}

export async function firstBytes(address: string, count: number): Promise<Uint8Array> {
  const file = await openFile(address);
  return new Uint8Array(await file.slice(0, count).arrayBuffer());
}

async function openFile(address: string): Promise<File> {
  const { folder, name } = await locate(pathOf(address));
  const file = await folder.getFileHandle(name);
  return file.getFile();
}

function pathOf(address: string): string {
  return address.slice(documentFolder.length);
}
