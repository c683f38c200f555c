import type { Migration } from './Migration';

export const v19: Migration = {
  version: 19,
  name: 'discount_approved_by',
  sql: `
    ALTER TABLE pos_transactions ADD COLUMN discount_approved_by TEXT;
    ALTER TABLE orders ADD COLUMN discount_approved_by TEXT;
  `,
};
