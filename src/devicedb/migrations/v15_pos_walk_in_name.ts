import type { Migration } from './Migration';

export const v15: Migration = {
  version: 15,
  name: 'pos_walk_in_name',
  sql: `
    ALTER TABLE pos_transactions ADD COLUMN customer_name TEXT;
  `,
};
