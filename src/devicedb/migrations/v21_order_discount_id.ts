import type { Migration } from './Migration';

export const v21: Migration = {
  version: 21,
  name: 'order_discount_id',
  sql: `
    ALTER TABLE orders ADD COLUMN discount_type_id TEXT;
    ALTER TABLE orders ADD COLUMN discount_id_number TEXT;
  `,
};
