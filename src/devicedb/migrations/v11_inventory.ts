import type { Migration } from './Migration';

export const v11: Migration = {
  version: 11,
  name: 'inventory',
  sql: `
    ALTER TABLE goods_receipt_items ADD COLUMN price_update TEXT;
    ALTER TABLE goods_receipt_items ADD COLUMN pack_cost INTEGER;
    ALTER TABLE stock_adjustments ADD COLUMN review_notes TEXT;
    ALTER TABLE batch_disposals ADD COLUMN review_notes TEXT;
    ALTER TABLE suppliers ADD COLUMN tin TEXT;

    CREATE TABLE IF NOT EXISTS distribution_recalls (
      id TEXT PRIMARY KEY,
      batch_id TEXT NOT NULL REFERENCES product_batches (id),
      recall_notes TEXT NOT NULL,
      recalled_by TEXT,
      recalled_at TEXT NOT NULL
    );
    CREATE UNIQUE INDEX IF NOT EXISTS idx_recall_batch ON distribution_recalls (batch_id);

    CREATE INDEX IF NOT EXISTS idx_inv_txn_batch ON inventory_transactions (batch_id);
    CREATE INDEX IF NOT EXISTS idx_inv_txn_ref ON inventory_transactions (reference_type, reference_id);
    CREATE INDEX IF NOT EXISTS idx_inv_txn_at ON inventory_transactions (transacted_at);
  `,
};
