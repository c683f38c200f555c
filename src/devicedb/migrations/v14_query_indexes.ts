import type { Migration } from './Migration';

export const v14: Migration = {
  version: 14,
  name: 'query_indexes',
  sql: `
    CREATE INDEX IF NOT EXISTS idx_products_category ON products (category_id);
    CREATE INDEX IF NOT EXISTS idx_expenses_category ON expenses (category_id);
    CREATE INDEX IF NOT EXISTS idx_users_role ON users (role_id);
    CREATE INDEX IF NOT EXISTS idx_product_prices_level ON product_prices (price_level_id);
    CREATE INDEX IF NOT EXISTS idx_gr_supplier ON goods_receipts (supplier_id);
    CREATE INDEX IF NOT EXISTS idx_gr_items_product ON goods_receipt_items (product_id);
    CREATE INDEX IF NOT EXISTS idx_adjustments_product ON stock_adjustments (product_id);
    CREATE INDEX IF NOT EXISTS idx_adjustments_batch ON stock_adjustments (batch_id);
    CREATE INDEX IF NOT EXISTS idx_disposals_product ON batch_disposals (product_id);
    CREATE INDEX IF NOT EXISTS idx_disposals_batch ON batch_disposals (batch_id);
    CREATE INDEX IF NOT EXISTS idx_pos_returns_customer ON pos_returns (customer_id);
    CREATE INDEX IF NOT EXISTS idx_pos_returns_sale ON pos_returns (sale_id);
    CREATE INDEX IF NOT EXISTS idx_pos_returns_shift ON pos_returns (shift_id);
    CREATE INDEX IF NOT EXISTS idx_pos_returns_at ON pos_returns (created_at);
    CREATE INDEX IF NOT EXISTS idx_pos_return_items_return ON pos_return_items (return_id);
    CREATE INDEX IF NOT EXISTS idx_credit_notes_customer ON credit_notes (customer_id, status);
    CREATE INDEX IF NOT EXISTS idx_orders_customer ON orders (customer_id);
    CREATE INDEX IF NOT EXISTS idx_invoices_order ON invoices (order_id);
    CREATE INDEX IF NOT EXISTS idx_invoices_issue_date ON invoices (issue_date);
    CREATE INDEX IF NOT EXISTS idx_payments_customer ON payments (customer_id);
    CREATE INDEX IF NOT EXISTS idx_payments_paid_at ON payments (paid_at);
    CREATE INDEX IF NOT EXISTS idx_payments_shift ON payments (shift_id);
    CREATE INDEX IF NOT EXISTS idx_alloc_payment ON payment_allocations (payment_id);
    CREATE INDEX IF NOT EXISTS idx_credit_app_invoice ON credit_applications (invoice_id);
    CREATE INDEX IF NOT EXISTS idx_credit_app_note ON credit_applications (credit_note_id);
    CREATE INDEX IF NOT EXISTS idx_credit_app_at ON credit_applications (applied_at);
    CREATE INDEX IF NOT EXISTS idx_inv_returns_customer ON invoice_returns (customer_id);
    CREATE INDEX IF NOT EXISTS idx_inv_returns_invoice ON invoice_returns (invoice_id);
    CREATE INDEX IF NOT EXISTS idx_inv_returns_shift ON invoice_returns (shift_id);
    CREATE INDEX IF NOT EXISTS idx_inv_returns_at ON invoice_returns (created_at);
    CREATE INDEX IF NOT EXISTS idx_inv_return_items_return ON invoice_return_items (return_id);
    CREATE INDEX IF NOT EXISTS idx_ar_ledger_ref ON customer_ar_ledger (reference_type, reference_id);
    CREATE INDEX IF NOT EXISTS idx_ar_ledger_date ON customer_ar_ledger (transaction_date);
    CREATE INDEX IF NOT EXISTS idx_ar_ledger_open_due ON customer_ar_ledger (customer_id, due_date)
      WHERE is_void = 0 AND debit > 0;
    CREATE INDEX IF NOT EXISTS idx_shifts_status ON shifts (status, opened_at);
  `,
};
