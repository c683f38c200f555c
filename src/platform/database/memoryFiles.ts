import type { WasmSqlite } from '@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs';
import { FacadeVFS } from '@journeyapps/wa-sqlite/src/FacadeVFS.js';

const OK = 0;
const CANNOT_OPEN = 14;
const SHORT_READ = 522;
const CREATE = 4;

/** A file that lives as long as the process. */
export class MemoryFile {
  size = 0;
  #bytes = new Uint8Array(4096);

  read(from = 0, to = this.size): Uint8Array {
    return this.#bytes.subarray(from, Math.min(to, this.size));
  }

  write(bytes: Uint8Array, at: number) {
    const end = at + bytes.length;
    if (end > this.#bytes.length) {
      const larger = new Uint8Array(Math.max(end, this.#bytes.length * 2));
      larger.set(this.read());
      this.#bytes = larger;
    }
    this.#bytes.set(bytes, at);
    this.size = Math.max(this.size, end);
  }

  truncate(size: number) {
    this.#bytes.fill(0, size, this.size);
    this.size = size;
  }

  copy(): MemoryFile {
    const copy = new MemoryFile();
    copy.write(this.read(), 0);
    return copy;
  }
}

/** The databases of this process, by file name. */
export const memoryFiles = new Map<string, MemoryFile>();

/** SQLite's way to files in memory. */
export class MemoryVfs extends FacadeVFS {
  readonly #files: Map<string, MemoryFile>;
  readonly #open = new Map<number, MemoryFile>();

  constructor(name: string, sqlite: WasmSqlite, files: Map<string, MemoryFile>) {
    super(name, sqlite);
    this.#files = files;
  }

  override jOpen(name: string | null, id: number, flags: number, outFlags: DataView): number {
    let file = name === null ? new MemoryFile() : this.#files.get(name);
    if (!file && name !== null && (flags & CREATE) !== 0) {
      file = new MemoryFile();
      this.#files.set(name, file);
    }
    if (!file) return CANNOT_OPEN;
    this.#open.set(id, file);
    outFlags.setInt32(0, flags, true);
    return OK;
  }

  override jClose(id: number): number {
    this.#open.delete(id);
    return OK;
  }

  override jRead(id: number, buffer: Uint8Array, offset: number): number {
    const bytes = this.#file(id).read(offset, offset + buffer.byteLength);
    const target = buffer.subarray();
    target.set(bytes);
    target.fill(0, bytes.length);
    return bytes.length === target.length ? OK : SHORT_READ;
  }

  override jWrite(id: number, buffer: Uint8Array, offset: number): number {
    this.#file(id).write(buffer.subarray(), offset);
    return OK;
  }

  override jTruncate(id: number, size: number): number {
    this.#file(id).truncate(size);
    return OK;
  }

  override jFileSize(id: number, outSize: DataView): number {
    outSize.setBigInt64(0, BigInt(this.#file(id).size), true);
    return OK;
  }

  override jDelete(name: string): number {
    this.#files.delete(name);
    return OK;
  }

  override jAccess(name: string, _flags: number, outExists: DataView): number {
    outExists.setInt32(0, this.#files.has(name) ? 1 : 0, true);
    return OK;
  }

  #file(id: number): MemoryFile {
    const file = this.#open.get(id);
    if (!file) throw new Error('SQLite used a file that is not open.');
    return file;
  }
}
