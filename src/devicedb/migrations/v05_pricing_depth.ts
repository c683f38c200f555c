import type { Migration } from './Migration';

/** Their id, name and type come first. */
export const FIRST_PAYMENT_METHODS = `
      ('pm_cash', 'Cash', 'cash', 0, 1),
      ('pm_gcash', 'GCash', 'ewallet', 1, 0)`;

export const v05: Migration = {
  version: 5,
  name: 'pricing_depth',
  sql: `
    CREATE TABLE IF NOT EXISTS units (
      id TEXT PRIMARY KEY,
      name TEXT NOT NULL UNIQUE,
      abbreviation TEXT,
      is_active INTEGER NOT NULL DEFAULT 1
    );
    INSERT OR IGNORE INTO units (id, name, abbreviation) VALUES
      ('unit_pc', 'Piece', 'pc'),
      ('unit_pack', 'Pack', 'pack'),
      ('unit_box', 'Box', 'box'),
      ('unit_bottle', 'Bottle', 'btl'),
      ('unit_sachet', 'Sachet', 'sct'),
      ('unit_kg', 'Kilogram', 'kg'),
      ('unit_case', 'Case', 'case'),
      ('unit_sack', 'Sack', 'sack');

    CREATE TABLE IF NOT EXISTS product_uoms (
      id TEXT PRIMARY KEY,
      product_id TEXT NOT NULL REFERENCES products (id),
      name TEXT NOT NULL,
      pack_size REAL NOT NULL,
      price INTEGER,
      is_active INTEGER NOT NULL DEFAULT 1,
      UNIQUE (product_id, name)
    );

    CREATE TABLE IF NOT EXISTS price_levels (
      id TEXT PRIMARY KEY,
      name TEXT NOT NULL UNIQUE,
      sort_order INTEGER NOT NULL DEFAULT 0,
      is_default INTEGER NOT NULL DEFAULT 0,
      is_active INTEGER NOT NULL DEFAULT 1
    );
    INSERT OR IGNORE INTO price_levels (id, name, sort_order, is_default) VALUES
      ('pl_retail', 'Retail', 0, 1),
      ('pl_wholesale', 'Wholesale', 1, 0);

    CREATE TABLE IF NOT EXISTS product_prices (
      product_id TEXT NOT NULL REFERENCES products (id),
      price_level_id TEXT NOT NULL REFERENCES price_levels (id),
      price INTEGER NOT NULL,
      PRIMARY KEY (product_id, price_level_id)
    );

    ALTER TABLE customers ADD COLUMN price_level_id TEXT;

    CREATE TABLE IF NOT EXISTS payment_methods (
      id TEXT PRIMARY KEY,
      name TEXT NOT NULL UNIQUE,
      type TEXT NOT NULL,
      sort_order INTEGER NOT NULL DEFAULT 0,
      is_active INTEGER NOT NULL DEFAULT 1,
      is_system INTEGER NOT NULL DEFAULT 0
    );
    INSERT OR IGNORE INTO payment_methods (id, name, type, sort_order, is_system) VALUES${FIRST_PAYMENT_METHODS};

    ALTER TABLE pos_payments ADD COLUMN payment_method_id TEXT;
    ALTER TABLE pos_payments ADD COLUMN method_name TEXT;

    ALTER TABLE pos_transaction_items ADD COLUMN sell_uom TEXT;
    ALTER TABLE pos_transaction_items ADD COLUMN pack_size REAL NOT NULL DEFAULT 1;
    ALTER TABLE pos_transaction_items ADD COLUMN price_level_id TEXT;

    ALTER TABLE products ADD COLUMN purchase_pack_unit TEXT;
    ALTER TABLE products ADD COLUMN purchase_pack_size REAL;
  `,
};
