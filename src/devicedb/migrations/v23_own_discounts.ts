import type { Migration } from './Migration';

export const v23: Migration = {
  version: 23,
  name: 'own_discounts',
  sql: 'ALTER TABLE pos_transaction_items ADD COLUMN line_discount_amount INTEGER;',
};
