import type { Migration } from './Migration';

export const v20: Migration = {
  version: 20,
  name: 'loyalty_earning',
  sql: `
    ALTER TABLE pos_transactions ADD COLUMN points_earned INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE orders ADD COLUMN points_earned INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE loyalty_transactions ADD COLUMN reference_type TEXT;
    ALTER TABLE loyalty_transactions ADD COLUMN reference_id TEXT;
    CREATE INDEX IF NOT EXISTS idx_loyalty_tx_ref ON loyalty_transactions (reference_type, reference_id);
  `,
};
