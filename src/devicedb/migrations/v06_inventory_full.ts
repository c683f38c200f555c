import type { Migration } from './Migration';

export const v06: Migration = {
  version: 6,
  name: 'inventory_full',
  sql: `
    CREATE TABLE IF NOT EXISTS suppliers (
      id TEXT PRIMARY KEY,
      name TEXT NOT NULL,
      contact_person TEXT,
      phone TEXT,
      email TEXT,
      address TEXT,
      notes TEXT,
      is_active INTEGER NOT NULL DEFAULT 1,
      created_at TEXT NOT NULL
    );

    CREATE TABLE IF NOT EXISTS product_batches (
      id TEXT PRIMARY KEY,
      product_id TEXT NOT NULL REFERENCES products (id),
      lot_no TEXT NOT NULL,
      expiry_date TEXT,
      qty_remaining REAL NOT NULL DEFAULT 0,
      unit_cost INTEGER NOT NULL DEFAULT 0,
      received_at TEXT NOT NULL,
      is_active INTEGER NOT NULL DEFAULT 1
    );
    CREATE UNIQUE INDEX IF NOT EXISTS idx_batch_identity
      ON product_batches (product_id, lot_no COLLATE NOCASE, ifnull(expiry_date, ''));
    CREATE INDEX IF NOT EXISTS idx_batch_product ON product_batches (product_id, expiry_date);

    ALTER TABLE inventory_transactions ADD COLUMN batch_id TEXT;

    CREATE TABLE IF NOT EXISTS goods_receipts (
      id TEXT PRIMARY KEY,
      receipt_no TEXT,
      supplier_id TEXT REFERENCES suppliers (id),
      receipt_date TEXT NOT NULL,
      reference_no TEXT,
      notes TEXT,
      status TEXT NOT NULL DEFAULT 'draft',
      total_cost INTEGER NOT NULL DEFAULT 0,
      created_by TEXT,
      confirmed_by TEXT,
      confirmed_at TEXT,
      created_at TEXT NOT NULL
    );

    CREATE TABLE IF NOT EXISTS goods_receipt_items (
      id TEXT PRIMARY KEY,
      receipt_id TEXT NOT NULL REFERENCES goods_receipts (id),
      product_id TEXT NOT NULL REFERENCES products (id),
      qty REAL NOT NULL,
      receive_uom TEXT,
      pack_size REAL NOT NULL DEFAULT 1,
      base_qty REAL NOT NULL,
      unit_cost INTEGER NOT NULL,
      lot_no TEXT,
      expiry_date TEXT,
      new_selling_price INTEGER
    );
    CREATE INDEX IF NOT EXISTS idx_gr_items_receipt ON goods_receipt_items (receipt_id);

    CREATE TABLE IF NOT EXISTS stock_adjustments (
      id TEXT PRIMARY KEY,
      adjustment_no TEXT,
      product_id TEXT NOT NULL REFERENCES products (id),
      batch_id TEXT REFERENCES product_batches (id),
      delta REAL NOT NULL,
      reason TEXT NOT NULL,
      note TEXT,
      status TEXT NOT NULL DEFAULT 'pending',
      requested_by TEXT,
      decided_by TEXT,
      decided_at TEXT,
      created_at TEXT NOT NULL
    );

    CREATE TABLE IF NOT EXISTS batch_disposals (
      id TEXT PRIMARY KEY,
      batch_id TEXT NOT NULL REFERENCES product_batches (id),
      product_id TEXT NOT NULL REFERENCES products (id),
      qty REAL NOT NULL,
      reason TEXT NOT NULL,
      note TEXT,
      status TEXT NOT NULL DEFAULT 'pending',
      requested_by TEXT,
      decided_by TEXT,
      decided_at TEXT,
      created_at TEXT NOT NULL
    );
  `,
};
