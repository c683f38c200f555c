import type { Row, SqlValue } from '@/platform/database/driver';

/** What a transaction's body works with: every call runs at once inside the open transaction. */
export interface AppDbTx {
  run(sql: string, params?: readonly SqlValue[]): Promise<void>;
  all<T = Row>(sql: string, params?: readonly SqlValue[]): Promise<T[]>;
}

/** The device database. `exec`, `run` and `transaction` take turns in call order; `all` reads at once. */
export interface AppDb extends AppDbTx {
  exec(script: string): Promise<void>;
  /** Commits when the body completes and rolls back when it throws. `inTransaction` also gives back the result. */
  transaction(body: (tx: AppDbTx) => Promise<unknown>): Promise<void>;
  /** Reads long and much, all as it stands at one moment. Where the device allows it, writes don't wait for the end. */
  snapshot(body: (tx: AppDbTx) => Promise<unknown>): Promise<void>;
  /**
   * A transaction that puts other data in the place of all there is. Nobody looks into it: reads wait for its end too.
   * Once it has committed, what was waiting is refused, for it belongs to the data before. The app must start anew.
   */
  replaceData(body: (tx: AppDbTx) => Promise<unknown>): Promise<void>;
}
