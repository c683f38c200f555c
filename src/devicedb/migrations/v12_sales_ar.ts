import type { Migration } from './Migration';

export const v12: Migration = {
  version: 12,
  name: 'sales_ar',
  sql: `
    ALTER TABLE customers ADD COLUMN type TEXT NOT NULL DEFAULT 'individual';
    ALTER TABLE customers ADD COLUMN first_name TEXT;
    ALTER TABLE customers ADD COLUMN last_name TEXT;
    ALTER TABLE customers ADD COLUMN company_name TEXT;
    ALTER TABLE customers ADD COLUMN mobile TEXT;
    ALTER TABLE customers ADD COLUMN tin TEXT;
    ALTER TABLE customers ADD COLUMN fda_license_no TEXT;
    ALTER TABLE customers ADD COLUMN notes TEXT;
    ALTER TABLE customers ADD COLUMN addresses TEXT;
    ALTER TABLE customers ADD COLUMN credit_hold INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE customers ADD COLUMN credit_hold_reason TEXT;
    ALTER TABLE customers ADD COLUMN interest_rate REAL NOT NULL DEFAULT 0;
    ALTER TABLE customers ADD COLUMN grace_period_days INTEGER NOT NULL DEFAULT 0;

    ALTER TABLE orders ADD COLUMN delivered_at TEXT;
    ALTER TABLE orders ADD COLUMN terms TEXT;
    ALTER TABLE orders ADD COLUMN tax_amount INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE orders ADD COLUMN vatable_sales INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE orders ADD COLUMN vat_exempt_sales INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE orders ADD COLUMN zero_rated_sales INTEGER NOT NULL DEFAULT 0;

    ALTER TABLE payments ADD COLUMN check_no TEXT;
    ALTER TABLE payments ADD COLUMN check_bank TEXT;
    ALTER TABLE payments ADD COLUMN check_date TEXT;
    ALTER TABLE payments ADD COLUMN account_name TEXT;
    ALTER TABLE payments ADD COLUMN account_number TEXT;
    ALTER TABLE payments ADD COLUMN change_amount INTEGER NOT NULL DEFAULT 0;

    ALTER TABLE credit_notes ADD COLUMN void_reason TEXT;

    ALTER TABLE invoice_returns ADD COLUMN requested_at TEXT;
    ALTER TABLE invoice_returns ADD COLUMN rejection_reason TEXT;

    CREATE TABLE IF NOT EXISTS customer_credit_logs (
      id TEXT PRIMARY KEY,
      customer_id TEXT NOT NULL REFERENCES customers (id),
      field_changed TEXT NOT NULL,
      old_value TEXT,
      new_value TEXT,
      reason TEXT,
      changed_by TEXT,
      created_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_credit_logs_customer ON customer_credit_logs (customer_id);

    CREATE TABLE IF NOT EXISTS loyalty_accounts (
      customer_id TEXT PRIMARY KEY REFERENCES customers (id),
      balance INTEGER NOT NULL DEFAULT 0,
      total_earned INTEGER NOT NULL DEFAULT 0,
      total_redeemed INTEGER NOT NULL DEFAULT 0
    );

    CREATE TABLE IF NOT EXISTS loyalty_transactions (
      id TEXT PRIMARY KEY,
      customer_id TEXT NOT NULL REFERENCES customers (id),
      type TEXT NOT NULL,
      points INTEGER NOT NULL,
      balance_after INTEGER NOT NULL,
      description TEXT,
      performed_by TEXT,
      transacted_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_loyalty_tx_customer ON loyalty_transactions (customer_id);
  `,
};
