import { callScope } from '@/platform/database/callScope';
import type { SqlConnection, SqlStatements, SqlValue } from '@/platform/database/driver';

import type { AppDb, AppDbTx } from './AppDb';

/** For the code that opened the file. Everyone else gets the plain `AppDb`, which can't be closed. */
export interface OwnedDb extends AppDb {
  close(): Promise<void>;
}

/**
 * Runs writes and transactions one at a time on the single connection, in the order of their calls. `openReader` opens
 * a second connection for reading at the same time, where that is possible.
 */
export function queuedDb(connection: SqlConnection, openReader?: () => Promise<SqlConnection>): OwnedDb {
  const bodies = callScope();
  let last: Promise<unknown> = Promise.resolve();
  /** Ends with the replacement that is running. */
  let replacing: Promise<unknown> | null = null;
  let isReplaced = false;

  function refuseInside(): void {
    if (!bodies.isInside()) return;
    throw new Error('Inside a transaction use its own tx: a call to the database would wait for itself for ever.');
  }

  /** What a screen reads or writes after the data was replaced still belongs to the old data. */
  function refuseLate(): void {
    if (isReplaced) throw new Error('The data on this device has been replaced. Close and reopen the app.');
  }

  async function enqueue(job: () => Promise<void>): Promise<void> {
    refuseInside();
    const outcome = last.then(job);
    last = outcome.catch(() => {});
    return outcome;
  }

  async function write(job: () => Promise<void>): Promise<void> {
    return enqueue(async () => {
      refuseLate();
      await job();
    });
  }

  async function readLater<T>(sql: string, params?: readonly SqlValue[]): Promise<T[]> {
    refuseInside();
    await replacing;
    refuseLate();
    return connection.all<T>(sql, params);
  }

  async function transact(body: (tx: AppDbTx) => Promise<unknown>): Promise<void> {
    await runTransaction(connection, (tx) => bodies.run(() => body(tx)));
  }

  async function snapshot(body: (tx: AppDbTx) => Promise<unknown>): Promise<void> {
    if (openReader) {
      refuseInside();
      await replacing;
      refuseLate();
      await readBeside(openReader, body);
    } else {
      await write(() => transact(body));
    }
  }

  async function replaceData(body: (tx: AppDbTx) => Promise<unknown>): Promise<void> {
    const outcome = write(async () => {
      replacing = ended;
      try {
        // Row by row, checks and a small cache would take hours for years of sales.
        await connection.exec('PRAGMA foreign_keys = OFF; PRAGMA cache_size = -64000');
        await transact(async (tx) => {
          await body(tx);
          await refuseLooseRows(tx);
        });
        isReplaced = true;
      } finally {
        replacing = null;
        await connection.exec('PRAGMA foreign_keys = ON; PRAGMA cache_size = -8000');
      }
      // Otherwise the next start would gather the statistics that SQLite needs, which takes long for years of sales.
      await connection.exec('PRAGMA optimize = 0x10002').catch(() => {});
      // The log beside the file has become as large as the data.
      await connection.all('PRAGMA wal_checkpoint(TRUNCATE)').catch(() => {});
    });
    const ended = outcome.catch(() => {});
    return outcome;
  }

  return {
    exec: (script) => write(() => connection.exec(script)),
    run: (sql, params) => write(() => connection.run(sql, params)),
    all: (sql, params) =>
      replacing || isReplaced || bodies.isInside() ? readLater(sql, params) : connection.all(sql, params),
    transaction: (body) => write(() => transact(body)),
    snapshot,
    replaceData,
    close: () => enqueue(() => connection.close()),
  };
}

async function refuseLooseRows(tx: AppDbTx): Promise<void> {
  const loose = await tx.all('SELECT 1 FROM pragma_foreign_key_check LIMIT 1');
  if (loose.length > 0) throw new Error('FOREIGN KEY constraint failed');
}

async function readBeside(openReader: () => Promise<SqlConnection>, body: (tx: AppDbTx) => Promise<unknown>) {
  const reader = await openReader();
  try {
    await runTransaction(reader, body);
  } finally {
    await reader.close();
  }
}

async function runTransaction(connection: SqlConnection, body: (tx: AppDbTx) => Promise<unknown>): Promise<void> {
  const statements = await connection.begin();
  const running = new Set<Promise<unknown>>();
  let isOpen = true;

  async function send<T>(call: (open: SqlStatements) => Promise<T>): Promise<T> {
    // Code of the body that outlives it must not write outside the transaction.
    if (!isOpen) throw new Error('The transaction has ended.');
    const outcome = call(statements);
    running.add(outcome);
    try {
      return await outcome;
    } finally {
      running.delete(outcome);
    }
  }

  /** Calls that are still running belong to the transaction, whose end must not overtake them. */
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
    // SQLite may have rolled back by itself, for example on a full disk.
    await end('ROLLBACK').catch(() => {});
    throw error;
  }
}
