import type { Migration } from './Migration';

export const v16: Migration = {
  version: 16,
  name: 'orders_without_invoices',
  sql: `
    ALTER TABLE orders ADD COLUMN amount_paid INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE orders ADD COLUMN due_date TEXT;
    ALTER TABLE orders ADD COLUMN voided_at TEXT;
    ALTER TABLE orders ADD COLUMN void_reason TEXT;

    -- An invoice without an order becomes one of its own.
    INSERT INTO orders (
      id, order_no, customer_id, status, order_date,
      subtotal, discount_amount, total_amount, created_by, created_at
    )
    SELECT
      id, invoice_no, customer_id, CASE status WHEN 'void' THEN 'cancelled' ELSE 'invoiced' END, issue_date,
      subtotal, discount_amount, total_amount, created_by, created_at
    FROM invoices
    WHERE order_id IS NULL
    ORDER BY rowid;

    CREATE TABLE _inv_map (
      invoice_id TEXT NOT NULL,
      order_id TEXT NOT NULL,
      live INTEGER NOT NULL
    );
    INSERT INTO _inv_map (invoice_id, order_id, live)
    SELECT id, ifnull(order_id, id), status <> 'void' FROM invoices;
    CREATE INDEX _inv_map_invoice ON _inv_map (invoice_id);
    CREATE INDEX _inv_map_order ON _inv_map (order_id, live);

    UPDATE orders
    SET
      (amount_paid, due_date, tax_amount, vatable_sales, vat_exempt_sales, zero_rated_sales) = (
        SELECT
          sum(i.amount_paid), min(i.due_date), sum(i.tax_amount),
          sum(i.vatable_sales), sum(i.vat_exempt_sales), sum(i.zero_rated_sales)
        FROM _inv_map m JOIN invoices i ON i.id = m.invoice_id
        WHERE m.order_id = orders.id AND m.live = 1
      ),
      terms = (
        SELECT i.terms
        FROM _inv_map m JOIN invoices i ON i.id = m.invoice_id
        WHERE m.order_id = orders.id AND m.live = 1
        ORDER BY i.issue_date DESC
        LIMIT 1
      )
    WHERE id IN (SELECT order_id FROM _inv_map WHERE live = 1);

    UPDATE orders SET status = 'pending'
    WHERE status NOT IN ('pending', 'cancelled') AND id NOT IN (SELECT order_id FROM _inv_map WHERE live = 1);
    UPDATE orders SET status = 'confirmed' WHERE status = 'invoiced';
    UPDATE orders
    SET (voided_at, void_reason) = (
      SELECT i.voided_at, i.void_reason
      FROM _inv_map m JOIN invoices i ON i.id = m.invoice_id
      WHERE m.order_id = orders.id AND i.voided_at IS NOT NULL
      ORDER BY i.voided_at DESC
      LIMIT 1
    )
    WHERE status = 'cancelled';

    CREATE TABLE _payment_allocations (
      id TEXT PRIMARY KEY,
      payment_id TEXT NOT NULL REFERENCES payments (id),
      order_id TEXT NOT NULL REFERENCES orders (id),
      amount INTEGER NOT NULL
    );
    INSERT INTO _payment_allocations (id, payment_id, order_id, amount)
    SELECT a.id, a.payment_id, m.order_id, a.amount
    FROM payment_allocations a JOIN _inv_map m ON m.invoice_id = a.invoice_id
    ORDER BY a.rowid;
    DROP TABLE payment_allocations;
    ALTER TABLE _payment_allocations RENAME TO payment_allocations;

    CREATE TABLE _credit_applications (
      id TEXT PRIMARY KEY,
      credit_note_id TEXT NOT NULL REFERENCES credit_notes (id),
      order_id TEXT NOT NULL REFERENCES orders (id),
      amount INTEGER NOT NULL,
      applied_at TEXT NOT NULL
    );
    INSERT INTO _credit_applications (id, credit_note_id, order_id, amount, applied_at)
    SELECT a.id, a.credit_note_id, m.order_id, a.amount, a.applied_at
    FROM credit_applications a JOIN _inv_map m ON m.invoice_id = a.invoice_id
    ORDER BY a.rowid;
    DROP TABLE credit_applications;
    ALTER TABLE _credit_applications RENAME TO credit_applications;

    CREATE TABLE order_returns (
      id TEXT PRIMARY KEY,
      return_no TEXT,
      order_id TEXT NOT NULL REFERENCES orders (id),
      customer_id TEXT NOT NULL REFERENCES customers (id),
      shift_id TEXT,
      reason TEXT NOT NULL,
      credit_action TEXT NOT NULL,
      amount INTEGER NOT NULL,
      credit_note_id TEXT,
      status TEXT NOT NULL DEFAULT 'completed',
      note TEXT,
      processed_by TEXT,
      approved_by TEXT,
      created_at TEXT NOT NULL,
      requested_at TEXT,
      rejection_reason TEXT
    );
    INSERT INTO order_returns (
      id, return_no, order_id, customer_id, shift_id, reason,
      credit_action, amount, credit_note_id, status, note,
      processed_by, approved_by, created_at, requested_at, rejection_reason
    )
    SELECT
      r.id, r.return_no, m.order_id, r.customer_id, r.shift_id, r.reason,
      CASE r.credit_action WHEN 'adjust_invoice' THEN 'adjust_order' ELSE r.credit_action END,
      r.amount, r.credit_note_id, r.status, r.note,
      r.processed_by, r.approved_by, r.created_at, r.requested_at, r.rejection_reason
    FROM invoice_returns r JOIN _inv_map m ON m.invoice_id = r.invoice_id
    ORDER BY r.rowid;

    CREATE TABLE order_return_items (
      id TEXT PRIMARY KEY,
      return_id TEXT NOT NULL REFERENCES order_returns (id),
      order_item_id TEXT NOT NULL REFERENCES order_items (id),
      product_id TEXT NOT NULL,
      qty REAL NOT NULL,
      pack_size REAL NOT NULL DEFAULT 1,
      refund_amount INTEGER NOT NULL,
      item_condition TEXT NOT NULL,
      restock INTEGER NOT NULL DEFAULT 0
    );
    INSERT INTO order_return_items (
      id, return_id, order_item_id, product_id, qty, pack_size, refund_amount, item_condition, restock
    )
    SELECT id, return_id, order_item_id, product_id, qty, pack_size, refund_amount, item_condition, restock
    FROM invoice_return_items
    ORDER BY rowid;
    DROP TABLE invoice_return_items;
    DROP TABLE invoice_returns;

    -- Movements of a void invoice are set apart: voiding the order must not bring their goods back again.
    UPDATE customer_ar_ledger
    SET reference_type = CASE m.live WHEN 1 THEN 'order' ELSE 'order_legacy' END, reference_id = m.order_id
    FROM _inv_map m
    WHERE reference_type = 'invoice' AND reference_id = m.invoice_id;
    UPDATE customer_ar_ledger SET reference_type = 'order_return' WHERE reference_type = 'invoice_return';

    UPDATE inventory_transactions
    SET reference_type = CASE m.live WHEN 1 THEN 'order' ELSE 'order_legacy' END, reference_id = m.order_id
    FROM _inv_map m
    WHERE reference_type = 'invoice' AND reference_id = m.invoice_id;
    UPDATE inventory_transactions
    SET
      reference_type = 'order_void',
      reference_id = ifnull((SELECT m.order_id FROM _inv_map m WHERE m.invoice_id = reference_id), reference_id)
    WHERE reference_type = 'invoice_void';
    UPDATE inventory_transactions SET reference_type = 'order_return' WHERE reference_type = 'invoice_return';

    UPDATE credit_notes SET source_type = 'order_return' WHERE source_type = 'invoice_return';

    DROP TABLE _inv_map;
    DROP TABLE invoices;

    CREATE INDEX IF NOT EXISTS idx_alloc_order ON payment_allocations (order_id);
    CREATE INDEX IF NOT EXISTS idx_alloc_payment ON payment_allocations (payment_id);
    CREATE INDEX IF NOT EXISTS idx_credit_app_order ON credit_applications (order_id);
    CREATE INDEX IF NOT EXISTS idx_credit_app_note ON credit_applications (credit_note_id);
    CREATE INDEX IF NOT EXISTS idx_credit_app_at ON credit_applications (applied_at);
    CREATE INDEX IF NOT EXISTS idx_order_returns_order ON order_returns (order_id);
    CREATE INDEX IF NOT EXISTS idx_order_returns_customer ON order_returns (customer_id);
    CREATE INDEX IF NOT EXISTS idx_order_returns_shift ON order_returns (shift_id);
    CREATE INDEX IF NOT EXISTS idx_order_returns_at ON order_returns (created_at);
    CREATE INDEX IF NOT EXISTS idx_order_return_items_return ON order_return_items (return_id);
    CREATE INDEX IF NOT EXISTS idx_order_return_items_oi ON order_return_items (order_item_id);
    CREATE INDEX IF NOT EXISTS idx_orders_customer_status ON orders (customer_id, status);
    CREATE INDEX IF NOT EXISTS idx_orders_order_date ON orders (order_date);
    CREATE INDEX IF NOT EXISTS idx_orders_due_date ON orders (due_date);

    INSERT OR IGNORE INTO role_permissions (role_id, permission)
    SELECT role_id, 'orders.cancel' FROM role_permissions WHERE permission = 'invoices.void';
    DELETE FROM role_permissions WHERE permission LIKE 'invoices.%';
  `,
};
