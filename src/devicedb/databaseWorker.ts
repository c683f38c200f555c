// Runs in a worker of its own. The database's key never leaves it.
import type { SqlConnection, SqlStatements } from '@/platform/database/driver';
import { startedEngine } from '@/platform/database/sqlEngine.worker';
import type { WorkerReply, WorkerRequest } from '@/platform/database/workerProtocol';

import { openSuccessor, openWithStoredKey, type Successor } from './openWithStoredKey';

const connections = new Map<number, SqlConnection>();
/** The last transaction of each connection. */
const transactions = new Map<number, SqlStatements>();
const successors = new Map<number, Successor>();
let lastConnection = 0;

/** Opened before the page asks for it: a page that starts still reads its own code. */
let ahead: Promise<SqlConnection> | undefined = open();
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
  if (request.action === 'open') {
    const opening = ahead ?? open();
    ahead = undefined;
    return keep(await opening);
  }
  if (request.action === 'openSuccessor') {
    const successor = await openSuccessor(self.name);
    const number = keep(successor.connection);
    successors.set(number, successor);
    return number;
  }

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
  if (request.action === 'takePlace' || request.action === 'discard') {
    connections.delete(request.connection);
    return successors.get(request.connection)?.[request.action]();
  }
  const statements = (request.inTransaction && transactions.get(request.connection)) || connection;
  return statements[request.action](request.sql, request.params);
}

function keep(connection: SqlConnection): number {
  lastConnection += 1;
  connections.set(lastConnection, connection);
  return lastConnection;
}

/** Where a browser can't keep a database, that is what it says first. */
async function open(): Promise<SqlConnection> {
  const opening = openWithStoredKey(self.name);
  opening.catch(() => {});
  await startedEngine();
  return opening;
}
