import type { Migration } from './Migration';

export const v01: Migration = {
  version: 1,
  name: 'initial_schema',
  sql: `
    CREATE TABLE IF NOT EXISTS categories (
      id TEXT PRIMARY KEY,
      name TEXT NOT NULL,
      parent_id TEXT,
      sort_order INTEGER NOT NULL DEFAULT 0,
      is_active INTEGER NOT NULL DEFAULT 1
    );

    CREATE TABLE IF NOT EXISTS products (
      id TEXT PRIMARY KEY,
      sku TEXT,
      barcode TEXT,
      name TEXT NOT NULL,
      category_id TEXT REFERENCES categories (id),
      tax_class TEXT NOT NULL DEFAULT 'vatable',
      vat_rate REAL NOT NULL DEFAULT 0.12,
      cost_price INTEGER NOT NULL DEFAULT 0,
      selling_price INTEGER NOT NULL DEFAULT 0,
      base_unit TEXT NOT NULL DEFAULT 'pc',
      is_trackable INTEGER NOT NULL DEFAULT 1,
      track_batches INTEGER NOT NULL DEFAULT 0,
      is_active INTEGER NOT NULL DEFAULT 1,
      created_at TEXT NOT NULL,
      updated_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_products_name ON products (name);
    CREATE INDEX IF NOT EXISTS idx_products_barcode ON products (barcode);

    CREATE TABLE IF NOT EXISTS inventory (
      product_id TEXT PRIMARY KEY REFERENCES products (id),
      qty_on_hand REAL NOT NULL DEFAULT 0,
      qty_reserved REAL NOT NULL DEFAULT 0,
      reorder_point REAL NOT NULL DEFAULT 0,
      avg_cost INTEGER NOT NULL DEFAULT 0,
      updated_at TEXT NOT NULL
    );

    CREATE TABLE IF NOT EXISTS inventory_transactions (
      id TEXT PRIMARY KEY,
      product_id TEXT NOT NULL REFERENCES products (id),
      type TEXT NOT NULL,
      qty REAL NOT NULL,
      unit_cost INTEGER NOT NULL DEFAULT 0,
      qty_before REAL NOT NULL,
      qty_after REAL NOT NULL,
      reference_type TEXT,
      reference_id TEXT,
      note TEXT,
      transacted_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_inv_txn_product ON inventory_transactions (product_id);

    CREATE TABLE IF NOT EXISTS customers (
      id TEXT PRIMARY KEY,
      customer_no TEXT,
      name TEXT NOT NULL,
      phone TEXT,
      email TEXT,
      address TEXT,
      credit_limit INTEGER,
      current_balance INTEGER NOT NULL DEFAULT 0,
      payment_terms TEXT NOT NULL DEFAULT 'cod',
      is_active INTEGER NOT NULL DEFAULT 1,
      created_at TEXT NOT NULL,
      updated_at TEXT NOT NULL
    );

    CREATE TABLE IF NOT EXISTS customer_ar_ledger (
      id TEXT PRIMARY KEY,
      customer_id TEXT NOT NULL REFERENCES customers (id),
      entry_type TEXT NOT NULL,
      entry_no TEXT,
      debit INTEGER NOT NULL DEFAULT 0,
      credit INTEGER NOT NULL DEFAULT 0,
      running_balance INTEGER NOT NULL,
      reference_type TEXT,
      reference_id TEXT,
      note TEXT,
      transaction_date TEXT NOT NULL,
      due_date TEXT,
      is_void INTEGER NOT NULL DEFAULT 0,
      created_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_ar_ledger_customer ON customer_ar_ledger (customer_id);

    CREATE TABLE IF NOT EXISTS discount_types (
      id TEXT PRIMARY KEY,
      name TEXT NOT NULL,
      code TEXT,
      type TEXT NOT NULL DEFAULT 'percentage',
      value REAL NOT NULL DEFAULT 0,
      requires_id INTEGER NOT NULL DEFAULT 0,
      requires_vat_exemption INTEGER NOT NULL DEFAULT 0,
      applies_to TEXT NOT NULL DEFAULT 'transaction',
      is_active INTEGER NOT NULL DEFAULT 1,
      sort_order INTEGER NOT NULL DEFAULT 0
    );

    CREATE TABLE IF NOT EXISTS pos_transactions (
      id TEXT PRIMARY KEY,
      transaction_no TEXT NOT NULL,
      customer_id TEXT REFERENCES customers (id),
      transacted_at TEXT NOT NULL,
      subtotal INTEGER NOT NULL DEFAULT 0,
      discount_amount INTEGER NOT NULL DEFAULT 0,
      discount_type_id TEXT,
      discount_id_number TEXT,
      tax_amount INTEGER NOT NULL DEFAULT 0,
      vatable_sales INTEGER NOT NULL DEFAULT 0,
      vat_exempt_sales INTEGER NOT NULL DEFAULT 0,
      zero_rated_sales INTEGER NOT NULL DEFAULT 0,
      total_amount INTEGER NOT NULL DEFAULT 0,
      amount_charged_to_account INTEGER NOT NULL DEFAULT 0,
      cash_tendered INTEGER NOT NULL DEFAULT 0,
      change_given INTEGER NOT NULL DEFAULT 0,
      status TEXT NOT NULL DEFAULT 'completed',
      voided_at TEXT,
      void_reason TEXT,
      created_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_pos_txn_date ON pos_transactions (transacted_at);
    CREATE INDEX IF NOT EXISTS idx_pos_txn_customer ON pos_transactions (customer_id);

    CREATE TABLE IF NOT EXISTS pos_transaction_items (
      id TEXT PRIMARY KEY,
      transaction_id TEXT NOT NULL REFERENCES pos_transactions (id),
      product_id TEXT NOT NULL,
      product_name TEXT NOT NULL,
      unit TEXT,
      tax_class TEXT NOT NULL DEFAULT 'vatable',
      vat_rate REAL NOT NULL DEFAULT 0,
      quantity REAL NOT NULL,
      unit_price INTEGER NOT NULL,
      discount_amount INTEGER NOT NULL DEFAULT 0,
      discount_type_id TEXT,
      discount_id_number TEXT,
      vat_stripped INTEGER NOT NULL DEFAULT 0,
      line_total INTEGER NOT NULL,
      created_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_pos_item_txn ON pos_transaction_items (transaction_id);
    CREATE INDEX IF NOT EXISTS idx_pos_item_product ON pos_transaction_items (product_id);

    CREATE TABLE IF NOT EXISTS pos_payments (
      id TEXT PRIMARY KEY,
      transaction_id TEXT NOT NULL REFERENCES pos_transactions (id),
      method TEXT NOT NULL,
      amount INTEGER NOT NULL,
      reference_no TEXT,
      created_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_pos_pay_txn ON pos_payments (transaction_id);

    CREATE TABLE IF NOT EXISTS expense_categories (
      id TEXT PRIMARY KEY,
      name TEXT NOT NULL,
      color TEXT,
      is_active INTEGER NOT NULL DEFAULT 1
    );

    CREATE TABLE IF NOT EXISTS expenses (
      id TEXT PRIMARY KEY,
      category_id TEXT REFERENCES expense_categories (id),
      expense_no TEXT,
      description TEXT NOT NULL,
      amount INTEGER NOT NULL DEFAULT 0,
      tax_amount INTEGER NOT NULL DEFAULT 0,
      total_amount INTEGER NOT NULL DEFAULT 0,
      expense_date TEXT NOT NULL,
      vendor TEXT,
      reference_no TEXT,
      status TEXT NOT NULL DEFAULT 'recorded',
      notes TEXT,
      created_at TEXT NOT NULL,
      updated_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_expenses_date ON expenses (expense_date);

    CREATE TABLE IF NOT EXISTS kv (
      key TEXT PRIMARY KEY,
      value TEXT NOT NULL
    );
  `,
};
