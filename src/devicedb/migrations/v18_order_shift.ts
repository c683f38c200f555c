import type { Migration } from './Migration';

export const v18: Migration = {
  version: 18,
  name: 'order_shift',
  sql: `
    ALTER TABLE orders ADD COLUMN shift_id TEXT;
    CREATE INDEX IF NOT EXISTS idx_orders_shift ON orders (shift_id);
  `,
};
