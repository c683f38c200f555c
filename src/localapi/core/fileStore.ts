import { documentFolder, keepFile, removeFile } from '@/platform/documentFiles';

import type { FilePart } from './forms';

/** An upload as routes store it and put it on the wire; `url` and `path` both tell where it lies. */
export interface StoredFile {
  url: string;
  path: string;
  name: string;
  size: number;
  mime_type: string | null;
}

export interface FileStore {
  save(folder: 'logo' | 'receipts', file: FilePart): Promise<StoredFile>;
  remove(path: string): Promise<void>;
}

let lastStamp = 0;

const store: FileStore = {
  async save(folder, file) {
    // Two uploads of one moment still get names of their own.
    lastStamp = Math.max(Date.now(), lastStamp + 1);
    const safeName = file.name.replace(/[^\w.-]+/g, '_');
    const url = `${documentFolder}${folder}/${lastStamp.toString(36)}-${safeName}`;
    const size = await keepFile(file, url);
    if (size === null) throw new Error('Could not read the selected file.');
    return { url, path: url, name: file.name, size, mime_type: file.type };
  },
  /** A file that can't be deleted stays: it only takes up room. */
  remove: (path) => removeFile(path).catch(() => {}),
};

export function getFileStore(): FileStore {
  return store;
}
