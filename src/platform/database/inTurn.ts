import type { SqlStatements } from './driver';

/**
 * The statements of a transaction, for engines that can't tell whether it is still open: each waits for the one before,
 * and none runs after a failure that may have ended the transaction. A violated constraint doesn't.
 */
export function inTurn(statements: SqlStatements): SqlStatements {
  let last: Promise<unknown> = Promise.resolve();

  async function next<T>(run: () => Promise<T>): Promise<T> {
    const outcome = last.then(run);
    last = outcome.catch((error: unknown) => {
      if (!/constraint failed/.test(String(error))) throw error;
    });
    last.catch(() => {});
    return outcome;
  }

  return {
    run: (sql, params) => next(() => statements.run(sql, params)),
    all: (sql, params) => next(() => statements.all(sql, params)),
  };
}
