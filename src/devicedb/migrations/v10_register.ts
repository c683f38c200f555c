import type { Migration } from './Migration';

export const v10: Migration = {
  version: 10,
  name: 'register',
  sql: `
    ALTER TABLE pos_transactions ADD COLUMN void_status TEXT;
    ALTER TABLE pos_transactions ADD COLUMN void_requested_by TEXT;
    ALTER TABLE pos_transactions ADD COLUMN void_requested_at TEXT;
    ALTER TABLE pos_transactions ADD COLUMN void_authorized_by TEXT;
    ALTER TABLE pos_transactions ADD COLUMN void_authorized_at TEXT;
    ALTER TABLE pos_transactions ADD COLUMN idempotency_key TEXT;

    CREATE UNIQUE INDEX IF NOT EXISTS idx_pos_txn_idempotency ON pos_transactions (idempotency_key)
      WHERE idempotency_key IS NOT NULL;
    CREATE INDEX IF NOT EXISTS idx_pos_txn_void_status ON pos_transactions (void_status)
      WHERE void_status IS NOT NULL;
  `,
};
