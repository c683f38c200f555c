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
}
