import { callScope } from '@/platform/database/callScope';
import type { SqlConnection, SqlStatements } from '@/platform/database/driver';

import type { AppDb, AppDbTx } from './AppDb';

/** For whoever opened the file. Everyone else gets the plain `AppDb`, which stays open. */
export interface OwnedDb extends AppDb {
  close(): Promise<void>;
}

/** Lets writes and transactions take turns on the one connection, in the order of their calls. */
export function queuedDb(connection: SqlConnection): OwnedDb {
  const bodies = callScope();
  let last: Promise<unknown> = Promise.resolve();

  async function enqueue(job: () => Promise<void>): Promise<void> {
    if (bodies.isInside()) {
      throw new Error('Inside a transaction use its own tx: a call to the database would wait for itself for ever.');
    }
    const outcome = last.then(job);
    last = outcome.catch(() => {});
    return outcome;
  }

  return {
    exec: (script) => enqueue(() => connection.exec(script)),
    run: (sql, params) => enqueue(() => connection.run(sql, params)),
    all: (sql, params) => connection.all(sql, params),
    transaction: (body) => enqueue(() => runTransaction(connection, (tx) => bodies.run(() => body(tx)))),
    close: () => enqueue(() => connection.close()),
  };
}

async function runTransaction(connection: SqlConnection, body: (tx: AppDbTx) => Promise<unknown>): Promise<void> {
  const statements = await connection.begin();
  const running = new Set<Promise<unknown>>();
  let isOpen = true;

  async function send<T>(call: (open: SqlStatements) => Promise<T>): Promise<T> {
    // A branch of the body that outlives it must not write outside the transaction.
    if (!isOpen) throw new Error('The transaction has ended.');
    const outcome = call(statements);
    running.add(outcome);
    try {
      return await outcome;
    } finally {
      running.delete(outcome);
    }
  }

  /** What is still on its way belongs to the transaction: its end must not overtake it. */
  async function end(command: 'COMMIT' | 'ROLLBACK') {
    isOpen = false;
    await Promise.allSettled(running);
    await connection.run(command);
  }

  try {
    await body({
      run: (sql, params) => send((open) => open.run(sql, params)),
      all: (sql, params) => send((open) => open.all(sql, params)),
    });
    await end('COMMIT');
  } catch (error) {
    // SQLite may have rolled back by itself, on a full disk for one.
    await end('ROLLBACK').catch(() => {});
    throw error;
  }
}
