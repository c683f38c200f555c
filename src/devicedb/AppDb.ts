import type { Row, SqlValue } from '@/platform/database/driver';

/** What the body of a transaction works with: every call runs at once inside the open transaction. */
export interface AppDbTx {
  run(sql: string, params?: readonly SqlValue[]): Promise<void>;
  all<T = Row>(sql: string, params?: readonly SqlValue[]): Promise<T[]>;
}

/**
 * The device database. `exec`, `run` and `transaction` run one at a time in the order of their calls; `all` reads at
 * once.
 */
export interface AppDb extends AppDbTx {
  exec(script: string): Promise<void>;
  /**
   * Commits when the body completes and rolls back when it throws. `inTransaction` also returns the result of the body.
   */
  transaction(body: (tx: AppDbTx) => Promise<unknown>): Promise<void>;
  /** For long reads that need a consistent state. Where the device allows it, writes don't wait for them to end. */
  snapshot(body: (tx: AppDbTx) => Promise<unknown>): Promise<void>;
  /**
   * A transaction that replaces all data. Reads wait for its end too, so nobody sees it half done. Once it has
   * committed, everything that was waiting is refused, because it belongs to the old data. The app has to start again.
   */
  replaceData(body: (tx: AppDbTx) => Promise<unknown>): Promise<void>;
}
