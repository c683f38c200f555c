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
  let open: SqlStatements | null = await connection.begin();
  /** A branch of the body that outlives it must not write outside the transaction. */
  function inside(): SqlStatements {
    if (!open) throw new Error('The transaction has ended.');
    return open;
  }

  try {
    await body({
      run: async (sql, params) => inside().run(sql, params),
      all: async (sql, params) => inside().all(sql, params),
    });
    open = null;
    await connection.run('COMMIT');
  } catch (error) {
    open = null;
    // SQLite may have rolled back by itself, on a full disk for one.
    await connection.run('ROLLBACK').catch(() => {});
    throw error;
  }
}
