import { Directory, File, FileMode, Paths } from 'expo-file-system';
import { isAvailableAsync, shareAsync } from 'expo-sharing';

import type { PickedFile } from './documentFiles';

type Write = (text: string) => Promise<void>;

const TYPE = 'application/json';
const PIECE = 1 << 18;
const exportsFolder = new Directory(Paths.cache, 'exports');

/**
 * Saves a long text as a file: in a folder that the user picks, or by the share sheet when they pick none. It is written
 * to a file of the app first, so that a slow folder holds nothing up.
 */
export async function exportBackupToFile(
  name: string,
  fill: (write: Write) => Promise<void>,
): Promise<'saved' | 'shared'> {
  const folder = await pickFolder();
  exportsFolder.create({ idempotent: true, intermediates: true });
  const file = new File(exportsFolder, name);
  try {
    await fillFile(file, fill);
  } catch (error) {
    if (file.exists) file.delete();
    throw error;
  }
  if (folder) {
    await copyTo(folder, file, name);
    file.delete();
    return 'saved';
  }
  if (!(await isAvailableAsync())) {
    file.delete();
    throw new Error('Could not save the backup.');
  }
  // Whoever it is shared with may read it late: it goes at the next start.
  await shareAsync(file.uri, { mimeType: TYPE, dialogTitle: 'Save Quorvel Mirelund backup', UTI: 'public.json' });
  return 'shared';
}

/** They hold the names of customers in plain text. */
export async function removeOldExports(): Promise<void> {
  if (exportsFolder.exists) exportsFolder.delete();
}

/** The text of a picked file, piece by piece. */
export async function* textPieces({ uri }: PickedFile): AsyncGenerator<string> {
  const handle = new File(uri ?? '').open(FileMode.ReadOnly);
  const decoder = new TextDecoder();
  try {
    for (let bytes = handle.readBytes(PIECE); bytes.length > 0; bytes = handle.readBytes(PIECE)) {
      yield decoder.decode(bytes, { stream: true });
      await nextTask();
    }
    yield decoder.decode();
  } finally {
    handle.close();
  }
}

/** Drops the copy that the picker made. */
export async function dropPicked({ uri }: PickedFile): Promise<void> {
  const copy = uri === null ? null : new File(uri);
  if (copy?.exists) copy.delete();
}

/** Null when the user picks none. */
async function pickFolder(): Promise<Directory | null> {
  try {
    return await Directory.pickDirectoryAsync();
  } catch {
    return null;
  }
}

async function fillFile(file: File, fill: (write: Write) => Promise<void>): Promise<void> {
  file.create({ overwrite: true });
  const handle = file.open(FileMode.Truncate);
  const encoder = new TextEncoder();
  try {
    await fill(async (text) => handle.writeBytes(encoder.encode(text)));
  } finally {
    handle.close();
  }
}

/** All of it or nothing: half a backup would be taken for a whole one. */
async function copyTo(folder: Directory, file: File, name: string): Promise<void> {
  const target = folder.createFile(name.replace(/\.json$/, ''), TYPE);
  const source = file.open(FileMode.ReadOnly);
  try {
    const handle = target.open(FileMode.Truncate);
    try {
      for (let bytes = source.readBytes(PIECE); bytes.length > 0; bytes = source.readBytes(PIECE)) {
        handle.writeBytes(bytes);
        await nextTask();
      }
    } finally {
      handle.close();
    }
  } catch (error) {
    target.delete();
    file.delete();
    throw error;
  } finally {
    source.close();
  }
}

/** Lets the screen draw between two pieces. */
function nextTask(): Promise<void> {
  return new Promise((resolve) => {
    setTimeout(resolve, 0);
  });
}
