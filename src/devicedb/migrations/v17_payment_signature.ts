import type { Migration } from './Migration';

export const v17: Migration = {
  version: 17,
  name: 'payment_signature',
  sql: `
    ALTER TABLE payments ADD COLUMN signature TEXT;
  `,
};
