/** The parts of the wasm build of SQLite that the app uses: its C functions, and the base of a file layer. */
declare module '@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs' {
  import type { FacadeVFS } from '@journeyapps/wa-sqlite/src/FacadeVFS.js';

  export interface WasmSqlite {
    /** Views on the module's memory. Take them anew for each use: they change when the memory grows. */
    HEAPU8: Uint8Array<ArrayBuffer>;
    HEAP32: Int32Array<ArrayBuffer>;
    vfs_register(vfs: FacadeVFS, makeDefault: boolean): number;
    ccall(name: 'sqlite3mc_vfs_create', returns: 'int', types: ['string', 'int'], args: [string, number]): number;
    _sqlite3_malloc(size: number): number;
    _sqlite3_free(pointer: number): void;
    _sqlite3_open_v2(name: number, db: number, flags: number, vfs: number): number;
    _sqlite3_close(db: number): number;
    _sqlite3_errmsg(db: number): number;
    /** 0 while a transaction is open. */
    _sqlite3_get_autocommit(db: number): number;
    _sqlite3_prepare_v3(db: number, sql: number, size: number, flags: number, statement: number, tail: number): number;
    _sqlite3_step(statement: number): number;
    _sqlite3_reset(statement: number): number;
    _sqlite3_finalize(statement: number): number;
    _sqlite3_clear_bindings(statement: number): number;
    _sqlite3_bind_parameter_count(statement: number): number;
    _sqlite3_bind_int(statement: number, index: number, value: number): number;
    _sqlite3_bind_double(statement: number, index: number, value: number): number;
    _sqlite3_bind_null(statement: number, index: number): number;
    _sqlite3_bind_text(statement: number, index: number, text: number, size: number, destructor: number): number;
    _sqlite3_column_count(statement: number): number;
    _sqlite3_column_name(statement: number, column: number): number;
    _sqlite3_column_type(statement: number, column: number): number;
    _sqlite3_column_double(statement: number, column: number): number;
    _sqlite3_column_text(statement: number, column: number): number;
    _sqlite3_column_bytes(statement: number, column: number): number;
  }

  export default function createModule(options: {
    wasmBinary?: Uint8Array;
    locateFile?(name: string): string;
  }): Promise<WasmSqlite>;
}

declare module '@journeyapps/wa-sqlite/src/FacadeVFS.js' {
  import type { WasmSqlite } from '@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs';

  /** Every method answers with one of SQLite's result codes. */
  export class FacadeVFS {
    name: string;
    constructor(name: string, module: WasmSqlite);
    jOpen(name: string | null, file: number, flags: number, outFlags: DataView): number;
    jClose(file: number): number;
    jRead(file: number, buffer: Uint8Array, offset: number): number;
    jWrite(file: number, buffer: Uint8Array, offset: number): number;
    jTruncate(file: number, size: number): number;
    jSync(file: number, flags: number): number;
    jFileSize(file: number, outSize: DataView): number;
    jDelete(name: string, syncFolder: number): number;
    jAccess(name: string, flags: number, outExists: DataView): number;
    jSectorSize(file: number): number;
    jDeviceCharacteristics(file: number): number;
  }
}
