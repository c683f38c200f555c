import { documentPath, fileCopy, fileMove, fileRemove, fileSize } from './engine';
import { SharedObject } from './sharedObjects';

type Encoding = { encoding?: string };
type Overwriting = { overwrite?: boolean };

export const documents = `file://${documentPath}/`;
export const cache = `${documents}cache/`;
/** The folder that a person picks, whenever the app asks for one. */
const PICKED = 'file:///picked/';

/** The database files belong to the engine. All others are kept here and survive a restart. */
const disk = new Map<string, Uint8Array>();
const folders = new Set([documents, cache, PICKED, `${documents}SQLite/`].map(pathOf));

function pathOf(uri: string): string {
  return decodeURIComponent(uri.replace(/^file:\/\//, ''));
}

export function exists(uri: string): boolean {
  const path = pathOf(uri);
  return disk.has(path) || fileSize(path) !== null;
}

/** Where a file of this name lies in the folder that was picked. */
export function findPicked(name: RegExp): string | undefined {
  const path = [...disk.keys()].findLast((one) => one.startsWith(pathOf(PICKED)) && name.test(one));
  return path && `file://${path}`;
}

/** Keeps what the app shares in the folder that a person picks. */
export async function keepShared(uri: string): Promise<void> {
  carry(uri, PICKED, { overwrite: true });
}

/** `to` is a file or, when it ends in "/", a folder. */
export function carry(from: string, to: string, { overwrite = false, moves = false } = {}): void {
  const source = pathOf(from);
  const target = to.endsWith('/') ? `${pathOf(to)}${source.split('/').pop()}` : pathOf(to);
  if (exists(target) && !overwrite) throw new Error(`it already exists: ${target}`);
  const content = disk.get(source);
  if (!content) {
    (moves ? fileMove : fileCopy)(source, target);
    return;
  }
  needFolder(target);
  disk.set(target, content);
  if (moves) disk.delete(source);
}

function needFolder(path: string): void {
  const folder = path.replace(/[^/]+$/, '');
  if (!new FileSystemDirectory(folder).exists) throw new Error(`no such folder: ${folder}`);
}

function read(path: string): Uint8Array {
  const content = disk.get(path);
  if (!content) throw new Error(`no such file: ${path}`);
  return content;
}

function encode(text: string, encoding?: string): Uint8Array {
  return encoding === 'base64'
    ? Uint8Array.from(atob(text), (sign) => sign.charCodeAt(0))
    : new TextEncoder().encode(text);
}

class Place extends SharedObject {
  uri: string;

  constructor(uri: string) {
    super();
    this.uri = uri;
  }

  get path(): string {
    return pathOf(this.uri);
  }

  validatePath(): void {}
}

export class FileSystemFile extends Place {
  get exists(): boolean {
    return exists(this.uri);
  }

  get size(): number | null {
    return disk.get(this.path)?.length ?? fileSize(this.path);
  }

  create({ overwrite = false }: Overwriting = {}): void {
    if (this.exists && !overwrite) throw new Error(`it already exists: ${this.path}`);
    needFolder(this.path);
    disk.set(this.path, new Uint8Array(0));
  }

  delete(): void {
    if (!this.exists) throw new Error(`no such file: ${this.path}`);
    if (!disk.delete(this.path)) fileRemove(this.path);
  }

  write(content: string | Uint8Array, { encoding }: Encoding = {}): void {
    disk.set(this.path, typeof content === 'string' ? encode(content, encoding) : content);
  }

  async text(): Promise<string> {
    return new TextDecoder().decode(read(this.path));
  }

  async base64(): Promise<string> {
    return btoa(Array.from(read(this.path), (byte) => String.fromCharCode(byte)).join(''));
  }

  moveSync(to: Place, { overwrite }: Overwriting = {}): void {
    carry(this.uri, to.uri, { overwrite, moves: true });
    this.uri = to.uri;
  }

  async copy(to: Place, { overwrite }: Overwriting = {}): Promise<void> {
    carry(this.uri, to.uri, { overwrite });
  }

  open(mode?: string) {
    const { path } = this;
    if (mode === 'wt') disk.set(path, new Uint8Array(0));
    return {
      offset: 0,
      readBytes(count: number): Uint8Array {
        const piece = read(path).slice(this.offset, this.offset + count);
        this.offset += piece.length;
        return piece;
      },
      writeBytes(bytes: Uint8Array): void {
        const before = read(path);
        const all = new Uint8Array(before.length + bytes.length);
        all.set(before);
        all.set(bytes, before.length);
        disk.set(path, all);
      },
      close() {},
    };
  }
}

export class FileSystemDirectory extends Place {
  constructor(uri: string) {
    super(uri.replace(/\/?$/, '/'));
  }

  get exists(): boolean {
    return folders.has(this.path) || this.inside().length > 0;
  }

  create({ idempotent = false }: { idempotent?: boolean } = {}): void {
    if (this.exists && !idempotent) throw new Error(`it already exists: ${this.path}`);
    folders.add(this.path);
  }

  delete(): void {
    if (!this.exists) throw new Error(`no such folder: ${this.path}`);
    folders.delete(this.path);
    for (const path of this.inside()) disk.delete(path);
  }

  listAsRecords(): { isDirectory: boolean; uri: string }[] {
    const own = this.inside().filter((path) => !path.slice(this.path.length).includes('/'));
    return own.map((path) => ({ isDirectory: false, uri: `file://${path}` }));
  }

  private inside(): string[] {
    return [...disk.keys()].filter((path) => path.startsWith(this.path));
  }
}

export async function pickDirectory(): Promise<FileSystemDirectory> {
  return new FileSystemDirectory(PICKED);
}
