import type { Migration } from './Migration';

export const v13: Migration = {
  version: 13,
  name: 'finance_admin',
  sql: `
    CREATE TABLE IF NOT EXISTS bank_accounts (
      id TEXT PRIMARY KEY,
      bank_name TEXT NOT NULL,
      account_name TEXT NOT NULL,
      account_number_masked TEXT,
      notes TEXT,
      sort_order INTEGER NOT NULL DEFAULT 0,
      is_active INTEGER NOT NULL DEFAULT 1,
      created_at TEXT NOT NULL,
      updated_at TEXT NOT NULL
    );

    ALTER TABLE expenses ADD COLUMN void_status TEXT;
    ALTER TABLE expenses ADD COLUMN void_reason TEXT;
    ALTER TABLE expenses ADD COLUMN void_requested_by TEXT;
    ALTER TABLE expenses ADD COLUMN void_requested_at TEXT;
    ALTER TABLE expenses ADD COLUMN void_decided_by TEXT;
    ALTER TABLE expenses ADD COLUMN void_decided_at TEXT;
    ALTER TABLE expenses ADD COLUMN payment_method_id TEXT;
    ALTER TABLE expenses ADD COLUMN deducts_from_till INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE expenses ADD COLUMN pos_session_id TEXT;
    ALTER TABLE expenses ADD COLUMN receipt_images TEXT;
    ALTER TABLE expenses ADD COLUMN created_by TEXT;
  `,
};
