import type { PickedFile } from './documentFiles';
import { fromBase64, toBase64 } from './toBase64';

/** The app's files by their address, for as long as the process lives. */
export const documentFiles = new Map<string, Blob>();

export const documentFolder = 'file:///data/user/0/shop/files/';

export async function keepFile({ uri, blob }: PickedFile, address: string): Promise<number | null> {
  const file = uri === null ? blob : await (await fetch(uri)).blob();
  if (file === null) return null;
  documentFiles.set(address, file);
  return file.size;
}

export async function keepBase64(base64: string, address: string): Promise<void> {
  documentFiles.set(address, new Blob([fromBase64(base64)]));
}

export async function listFiles(folder: string): Promise<string[]> {
  return [...documentFiles.keys()].filter(
    (address) => address.lastIndexOf('/') === folder.length - 1 && address.startsWith(folder),
  );
}

export async function removeFile(address: string): Promise<void> {
  documentFiles.delete(address);
}

export async function imageSource(address: string): Promise<string> {
  return URL.createObjectURL(openFile(address));
}

export async function fileBase64(address: string): Promise<string> {
  return toBase64(new Uint8Array(await openFile(address).arrayBuffer()));
}

export async function firstBytes(address: string, count: number): Promise<Uint8Array> {
  return new Uint8Array(await openFile(address).slice(0, count).arrayBuffer());
}

function openFile(address: string): Blob {
  const file = documentFiles.get(address);
  if (!file) throw new Error(`There is no file at ${address}.`);
  return file;
}
