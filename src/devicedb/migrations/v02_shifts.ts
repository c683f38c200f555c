import type { Migration } from './Migration';

export const v02: Migration = {
  version: 2,
  name: 'shifts',
  sql: `
    CREATE TABLE IF NOT EXISTS shifts (
      id TEXT PRIMARY KEY,
      shift_no TEXT,
      opened_at TEXT NOT NULL,
      opening_float INTEGER NOT NULL DEFAULT 0,
      closed_at TEXT,
      counted_cash INTEGER,
      expected_cash INTEGER,
      over_short INTEGER,
      status TEXT NOT NULL DEFAULT 'open',
      note TEXT,
      created_at TEXT NOT NULL
    );

    ALTER TABLE pos_transactions ADD COLUMN shift_id TEXT;
    CREATE INDEX IF NOT EXISTS idx_pos_txn_shift ON pos_transactions (shift_id);
  `,
};
