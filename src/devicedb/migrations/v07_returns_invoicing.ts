import type { Migration } from './Migration';

export const v07: Migration = {
  version: 7,
  name: 'returns_invoicing',
  sql: `
    CREATE TABLE IF NOT EXISTS pos_returns (
      id TEXT PRIMARY KEY,
      return_no TEXT,
      sale_id TEXT NOT NULL REFERENCES pos_transactions (id),
      customer_id TEXT REFERENCES customers (id),
      shift_id TEXT,
      reason TEXT NOT NULL,
      refund_method TEXT NOT NULL,
      refund_amount INTEGER NOT NULL,
      credit_note_id TEXT,
      note TEXT,
      processed_by TEXT,
      created_at TEXT NOT NULL
    );

    CREATE TABLE IF NOT EXISTS pos_return_items (
      id TEXT PRIMARY KEY,
      return_id TEXT NOT NULL REFERENCES pos_returns (id),
      sale_item_id TEXT NOT NULL REFERENCES pos_transaction_items (id),
      product_id TEXT NOT NULL,
      product_name TEXT NOT NULL,
      qty REAL NOT NULL,
      pack_size REAL NOT NULL DEFAULT 1,
      refund_amount INTEGER NOT NULL,
      item_condition TEXT NOT NULL,
      restock INTEGER NOT NULL DEFAULT 0
    );
    CREATE INDEX IF NOT EXISTS idx_return_items_sale_item ON pos_return_items (sale_item_id);

    CREATE TABLE IF NOT EXISTS credit_notes (
      id TEXT PRIMARY KEY,
      cn_no TEXT,
      customer_id TEXT NOT NULL REFERENCES customers (id),
      amount INTEGER NOT NULL,
      remaining INTEGER NOT NULL,
      reason TEXT NOT NULL,
      source_type TEXT,
      source_id TEXT,
      issued_at TEXT NOT NULL,
      expires_at TEXT,
      status TEXT NOT NULL DEFAULT 'active',
      note TEXT,
      issued_by TEXT
    );

    CREATE TABLE IF NOT EXISTS orders (
      id TEXT PRIMARY KEY,
      order_no TEXT,
      customer_id TEXT NOT NULL REFERENCES customers (id),
      status TEXT NOT NULL DEFAULT 'invoiced',
      order_date TEXT NOT NULL,
      delivery_date TEXT,
      price_level_id TEXT,
      subtotal INTEGER NOT NULL,
      discount_amount INTEGER NOT NULL DEFAULT 0,
      total_amount INTEGER NOT NULL,
      notes TEXT,
      created_by TEXT,
      credit_override_by TEXT,
      created_at TEXT NOT NULL
    );

    CREATE TABLE IF NOT EXISTS order_items (
      id TEXT PRIMARY KEY,
      order_id TEXT NOT NULL REFERENCES orders (id),
      product_id TEXT NOT NULL,
      product_name TEXT NOT NULL,
      unit TEXT,
      sell_uom TEXT,
      pack_size REAL NOT NULL DEFAULT 1,
      tax_class TEXT NOT NULL,
      vat_rate REAL NOT NULL DEFAULT 0,
      quantity REAL NOT NULL,
      unit_price INTEGER NOT NULL,
      discount_amount INTEGER NOT NULL DEFAULT 0,
      vat_stripped INTEGER NOT NULL DEFAULT 0,
      line_total INTEGER NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_order_items_order ON order_items (order_id);

    CREATE TABLE IF NOT EXISTS invoices (
      id TEXT PRIMARY KEY,
      invoice_no TEXT,
      order_id TEXT REFERENCES orders (id),
      customer_id TEXT NOT NULL REFERENCES customers (id),
      issue_date TEXT NOT NULL,
      due_date TEXT NOT NULL,
      terms TEXT NOT NULL DEFAULT 'cod',
      subtotal INTEGER NOT NULL,
      discount_amount INTEGER NOT NULL DEFAULT 0,
      tax_amount INTEGER NOT NULL DEFAULT 0,
      vatable_sales INTEGER NOT NULL DEFAULT 0,
      vat_exempt_sales INTEGER NOT NULL DEFAULT 0,
      zero_rated_sales INTEGER NOT NULL DEFAULT 0,
      total_amount INTEGER NOT NULL,
      amount_paid INTEGER NOT NULL DEFAULT 0,
      status TEXT NOT NULL DEFAULT 'open',
      voided_at TEXT,
      void_reason TEXT,
      created_by TEXT,
      created_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_invoices_customer ON invoices (customer_id, status);

    CREATE TABLE IF NOT EXISTS payments (
      id TEXT PRIMARY KEY,
      payment_no TEXT,
      customer_id TEXT NOT NULL REFERENCES customers (id),
      amount INTEGER NOT NULL,
      method TEXT NOT NULL,
      payment_method_id TEXT,
      method_name TEXT,
      reference_no TEXT,
      shift_id TEXT,
      note TEXT,
      status TEXT NOT NULL DEFAULT 'completed',
      received_by TEXT,
      paid_at TEXT NOT NULL,
      created_at TEXT NOT NULL
    );

    CREATE TABLE IF NOT EXISTS payment_allocations (
      id TEXT PRIMARY KEY,
      payment_id TEXT NOT NULL REFERENCES payments (id),
      invoice_id TEXT NOT NULL REFERENCES invoices (id),
      amount INTEGER NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_alloc_invoice ON payment_allocations (invoice_id);

    CREATE TABLE IF NOT EXISTS credit_applications (
      id TEXT PRIMARY KEY,
      credit_note_id TEXT NOT NULL REFERENCES credit_notes (id),
      invoice_id TEXT NOT NULL REFERENCES invoices (id),
      amount INTEGER NOT NULL,
      applied_at TEXT NOT NULL
    );

    CREATE TABLE IF NOT EXISTS invoice_returns (
      id TEXT PRIMARY KEY,
      return_no TEXT,
      invoice_id TEXT NOT NULL REFERENCES invoices (id),
      customer_id TEXT NOT NULL REFERENCES customers (id),
      shift_id TEXT,
      reason TEXT NOT NULL,
      credit_action TEXT NOT NULL,
      amount INTEGER NOT NULL,
      credit_note_id TEXT,
      status TEXT NOT NULL DEFAULT 'completed',
      note TEXT,
      processed_by TEXT,
      approved_by TEXT,
      created_at TEXT NOT NULL
    );

    CREATE TABLE IF NOT EXISTS invoice_return_items (
      id TEXT PRIMARY KEY,
      return_id TEXT NOT NULL REFERENCES invoice_returns (id),
      order_item_id TEXT NOT NULL REFERENCES order_items (id),
      product_id TEXT NOT NULL,
      qty REAL NOT NULL,
      pack_size REAL NOT NULL DEFAULT 1,
      refund_amount INTEGER NOT NULL,
      item_condition TEXT NOT NULL,
      restock INTEGER NOT NULL DEFAULT 0
    );
    CREATE INDEX IF NOT EXISTS idx_inv_return_items_oi ON invoice_return_items (order_item_id);
  `,
};
