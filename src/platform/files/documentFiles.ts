import { Directory, File, FileMode, Paths } from 'expo-file-system';

/** What a form holds of a picked file: the place that Android reads it from, or the data that a browser has. */
export interface PickedFile {
  uri: string | null;
  blob: Blob | null;
}

/** Where the app keeps files of its own; ends in "/". */
export const documentFolder = Paths.document.uri;

/** Copies a picked file to an address below the document folder. Gives its size, or null when it can't be read. */
export async function keepFile({ uri }: PickedFile, address: string): Promise<number | null> {
  const picked = uri === null ? null : new File(uri);
  // Android clears the place of picked files when storage runs short.
  if (!picked?.exists) return null;
  const kept = new File(address);
  kept.parentDirectory.create({ idempotent: true, intermediates: true });
  await picked.copy(kept);
  return kept.size;
}

export async function removeFile(address: string): Promise<void> {
  new File(address).delete();
}

/** What an image element takes as its source to show the file at this address. */
export async function imageSource(address: string): Promise<string> {
  return address;
}

export async function fileBase64(address: string): Promise<string> {
  return new File(address).base64();
}

export async function firstBytes(address: string, count: number): Promise<Uint8Array> {
  const handle = new File(address).open(FileMode.ReadOnly);
  try {
    return handle.readBytes(count);
  } finally {
    handle.close();
  }
}

export async function keepBase64(base64: string, address: string): Promise<void> {
  const file = new File(address);
  file.create({ overwrite: true });
  file.write(base64, { encoding: 'base64' });
}

/** The addresses of the files that lie right in a folder. */
export async function listFiles(folder: string): Promise<string[]> {
  const directory = new Directory(folder);
  return directory.exists ? directory.list().flatMap((entry) => (entry instanceof File ? entry.uri : [])) : [];
}
