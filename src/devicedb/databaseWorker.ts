// Runs in a worker of its own. The database's key never leaves it.
import type { SqlConnection, SqlStatements } from '@/platform/database/driver';
import { startedEngine } from '@/platform/database/sqlEngine.worker';
import { PAUSE, WaitingRequests } from '@/platform/database/waitingRequests';
import type { WorkerReply, WorkerRequest } from '@/platform/database/workerProtocol';

import { openSuccessor, openWithStoredKey, type Successor } from './openWithStoredKey';

type NumberedRequest = WorkerRequest & { number: number };

const connections = new Map<number, SqlConnection>();
/** The last transaction of each connection. */
const transactions = new Map<number, SqlStatements>();
const successors = new Map<number, Successor>();
let lastConnection = 0;

/** Opened before the page asks for it, because a starting page is still busy loading its own code. */
let ahead: Promise<SqlConnection> | undefined = open();
ahead.catch(() => {});

const waiting = new WaitingRequests<NumberedRequest>();
let replies: WorkerReply[] = [];
let received = 0;
let isWorking = false;

/** After this many milliseconds of work, newer requests are let in, because they may have to go first. */
const AT_A_TIME = 4;
const channel = new MessageChannel();
let endPause = () => {};

self.onmessage = ({ data }: MessageEvent<WorkerRequest[]>) => {
  waiting.add(data.map((request) => ({ ...request, number: received++ })));
  endPause();
  if (!isWorking) void work();
};

async function work() {
  isWorking = true;
  let since = performance.now();
  while (!waiting.isEmpty) {
    const next = waiting.take(performance.now());
    if (next) {
      replies.push(await reply(next));
      const end = performance.now();
      waiting.note(next, end);
      if (end - since < AT_A_TIME) continue;
    }
    sendReplies();
    await (next ? letMessagesIn() : pause());
    since = performance.now();
  }
  sendReplies();
  isWorking = false;
}

function sendReplies() {
  if (replies.length > 0) self.postMessage(replies);
  replies = [];
}

/** Resolves once all messages that have already arrived were received. */
function letMessagesIn(): Promise<void> {
  return new Promise((resolve) => {
    channel.port1.onmessage = () => resolve();
    channel.port2.postMessage(null);
  });
}

/** Resolves after a pause, or as soon as a message arrives. */
function pause(): Promise<void> {
  return new Promise((resolve) => {
    endPause = resolve;
    setTimeout(resolve, PAUSE);
  });
}

async function reply({ number, ...request }: NumberedRequest): Promise<WorkerReply> {
  try {
    return { request: number, value: await answer(request) };
  } catch (error) {
    // A full disk is known by the name of its error alone.
    const { name, message } = error instanceof Error ? error : new Error(String(error));
    return { request: number, error: { name, message } };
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

/** If the browser can't keep a database at all, that error comes first. */
async function open(): Promise<SqlConnection> {
  const opening = openWithStoredKey(self.name);
  opening.catch(() => {});
  await startedEngine();
  return opening;
}
