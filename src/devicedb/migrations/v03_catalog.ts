import type { Migration } from './Migration';

export const v03: Migration = {
  version: 3,
  name: 'catalog',
  sql: `
    ALTER TABLE inventory ADD COLUMN par_level REAL;

    CREATE TABLE IF NOT EXISTS product_price_history (
      id TEXT PRIMARY KEY,
      product_id TEXT NOT NULL REFERENCES products (id),
      old_price INTEGER NOT NULL,
      new_price INTEGER NOT NULL,
      changed_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS idx_price_history_product ON product_price_history (product_id);
  `,
};
