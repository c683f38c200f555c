// Runs in a worker of its own, where the browser lets files be read and written without waiting.
import createModule, { type WasmSqlite } from '@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs';

import { isDiskFull } from '@/platform/isDiskFull';
import { readSecret } from '@/platform/secureStore.web';
import { BrowserFiles } from './BrowserFiles';
import type { SqlConnection, SqlEngine, SqlStatements } from './driver';
import { keyEntry } from './keyEntry';
import { unlocks } from './unlocks';
import { wasmEngine } from './wasmEngine';
import type { WorkerReply, WorkerRequest } from './workerProtocol';

/** The page names each worker after its database. */
const FOLDER = `device-databases/${self.name}`;
/** The database with its journals, and room for what SQLite writes in passing. */
const FILES = 6;
/** A reloaded page may come before its predecessor has let go. */
const PATIENCE = 3000;

let engine: Promise<SqlEngine> | undefined;
let isOnlyTab = false;
const connections = new Map<number, SqlConnection>();
/** The last transaction of each connection. */
const transactions = new Map<number, SqlStatements>();
let lastConnection = 0;

/** Opened before the page asks for it: a page that starts still reads its own code. */
let ahead: Promise<SqlConnection | null> | undefined = openStored();
ahead.catch(() => {});

let turn = Promise.resolve();
self.onmessage = ({ data }: MessageEvent<WorkerRequest[]>) => {
  turn = answerAll(data, turn);
};

async function answerAll(requests: WorkerRequest[], before: Promise<void>) {
  await before;
  const replies: WorkerReply[] = [];
  for (const request of requests) replies.push(await reply(request));
  self.postMessage(replies);
}

async function reply(request: WorkerRequest): Promise<WorkerReply> {
  try {
    return { value: await answer(request) };
  } catch (error) {
    return { error: error instanceof Error ? error.message : String(error) };
  }
}

async function answer(request: WorkerRequest): Promise<unknown> {
  if (request.action === 'open') return keep(await (await startedEngine()).open(request.name, request.key));
  if (request.action === 'openStored') {
    const opening = ahead ?? openStored();
    ahead = undefined;
    const connection = await opening;
    return connection && keep(connection);
  }
  if (request.action === 'encrypt') return (await startedEngine()).encrypt(request.name, request.key);

  const connection = connections.get(request.connection);
  if (!connection) throw new Error('The database is closed.');
  if (request.action === 'exec') return connection.exec(request.sql);
  if (request.action === 'begin') {
    transactions.set(request.connection, await connection.begin());
    return undefined;
  }
  if (request.action === 'close') {
    connections.delete(request.connection);
    return connection.close();
  }
  const statements = (request.inTransaction && transactions.get(request.connection)) || connection;
  return statements[request.action](request.sql, request.params);
}

function keep(connection: SqlConnection): number {
  lastConnection += 1;
  connections.set(lastConnection, connection);
  return lastConnection;
}

async function openStored(): Promise<SqlConnection | null> {
  const [sqlite, key] = await Promise.all([startedEngine(), readSecret(keyEntry(self.name))]);
  const connection = key && (await sqlite.open(self.name, key));
  if (!connection) return null;
  // That reads the list of all tables, which every first question needs.
  if (await unlocks(connection)) return connection;
  await connection.close();
  return null;
}

function startedEngine(): Promise<SqlEngine> {
  engine ??= start().catch((error: unknown) => {
    engine = undefined;
    throw error;
  });
  return engine;
}

async function start(): Promise<SqlEngine> {
  if (!('locks' in navigator) || !('getDirectory' in navigator.storage)) {
    throw new Error('This browser cannot keep a database here. Use a current browser and a secure (https) address.');
  }
  await becomeOnlyTab();
  const sqlite = await createModule({ locateFile: () => new URL('./db-worker.wasm', self.location.href).href });
  return wasmEngine(sqlite, await openFiles(sqlite));
}

/** The files of a reloaded page may be free a moment later than its lock. */
async function openFiles(sqlite: WasmSqlite): Promise<BrowserFiles> {
  const deadline = Date.now() + PATIENCE;
  for (;;) {
    const files = new BrowserFiles(FOLDER, sqlite);
    try {
      await files.isReady();
      if (files.getCapacity() < FILES) await files.addCapacity(FILES - files.getCapacity());
      return files;
    } catch (error) {
      // Some files open after the first has failed.
      await new Promise((resolve) => {
        setTimeout(resolve, 50);
      });
      await files.close();
      if (isDiskFull(error)) throw new Error('database or disk is full', { cause: error });
      if (Date.now() > deadline) throw error;
    }
  }
}

/** One tab owns the files until it goes. */
async function becomeOnlyTab(): Promise<void> {
  if (isOnlyTab) return;
  await new Promise<void>((resolve, reject) => {
    const held = navigator.locks.request(FOLDER, { signal: AbortSignal.timeout(PATIENCE) }, () => {
      resolve();
      return new Promise(() => {});
    });
    held.catch(() => reject(new Error('The app is already open in another tab.')));
  });
  isOnlyTab = true;
}
