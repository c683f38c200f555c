import type { Migration } from './Migration';

export const v22: Migration = {
  version: 22,
  name: 'chosen_lots',
  sql: `
    ALTER TABLE pos_transaction_items ADD COLUMN batch_id TEXT;
    ALTER TABLE order_items ADD COLUMN batch_id TEXT;
  `,
};
