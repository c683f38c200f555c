import type { AppDbTx } from '@/devicedb/AppDb';
import { type Centavos, pesos } from '@/rules/money';

import { deriveSaleMethodSql } from './saleList';

interface Event {
  type: string;
  id: string;
  title: string;
  subtitle: string;
  occurred_at: string;
  color: string;
  reference: string | null;
}

interface Collection {
  id: string;
  payment_no: string | null;
  customer_name: string | null;
  amount: Centavos;
  status: string;
  paid_at: string;
}

/**
 * Selects the latest rows first, and reads their details only afterwards. An order's creation time is its order date,
 * which has an index. Expenses are stored in the order of their creation, except on days with a wrong clock. What was
 * recorded with a date to come would stay the latest until then.
 */
const LATEST_EVENTS = `
  SELECT 'order' AS type, latest.id,
    concat_ws(' ', 'Order', order_no, iif(status = 'cancelled', 'cancelled', 'created')) AS title,
    ifnull(name, 'Customer') AS subtitle, latest.created_at AS occurred_at,
    iif(status = 'cancelled', 'amber', 'blue') AS color, order_no AS reference
  FROM (SELECT * FROM orders WHERE order_date <= ?1 ORDER BY order_date DESC, rowid DESC LIMIT 5) latest
  LEFT JOIN customers ON customers.id = customer_id

  UNION ALL
  SELECT 'payment', latest.id, iif(status = 'void', 'Payment voided', 'Payment received'), ifnull(name, 'Customer'),
    latest.created_at, iif(status = 'void', 'amber', 'green'), payment_no
  FROM (SELECT * FROM payments WHERE created_at <= ?1 ORDER BY rowid DESC LIMIT 5) latest
  LEFT JOIN customers ON customers.id = customer_id

  UNION ALL
  SELECT 'pos', id, transaction_no, lines || iif(lines = 1, ' item', ' items') || ' · ' || method,
    transacted_at, 'green', transaction_no
  FROM (
    SELECT *, (SELECT count(*) FROM pos_transaction_items WHERE transaction_id = sale.id) AS lines,
      ${deriveSaleMethodSql('sale')} AS method
    FROM (
      SELECT * FROM pos_transactions WHERE status = 'completed' AND transacted_at <= ?1
      ORDER BY transacted_at DESC, rowid DESC LIMIT 3
    ) sale
  )

  UNION ALL
  SELECT 'goods_receipt', latest.id, concat_ws(' ', 'Stock received', receipt_no), ifnull(name, 'Supplier'),
    received_at, 'orange', NULL
  FROM (
    SELECT *, ifnull(confirmed_at, created_at) AS received_at FROM goods_receipts
    WHERE status = 'confirmed' AND received_at <= ?1 ORDER BY received_at DESC, rowid DESC LIMIT 3
  ) latest
  LEFT JOIN suppliers ON suppliers.id = supplier_id

  UNION ALL
  SELECT 'expense', latest.id, 'Expense: ' || description, ifnull(name, 'General'), created_at, 'red', NULL
  FROM (
    SELECT * FROM (SELECT rowid AS position, * FROM expenses WHERE status = 'recorded' ORDER BY rowid DESC LIMIT 100)
    WHERE created_at <= ?1 ORDER BY created_at DESC, position DESC LIMIT 3
  ) latest
  LEFT JOIN expense_categories ON expense_categories.id = category_id

  ORDER BY occurred_at DESC LIMIT 10`;

/** The latest events in the shop, of every kind. */
export async function recentActivity(db: AppDbTx, now: Date) {
  return (await db.all<Event>(LATEST_EVENTS, [now.toISOString()])).map((event) => eventRecord(event));
}

function eventRecord({ id, reference, ...event }: Event) {
  if (event.type === 'expense') return event;
  if (event.type === 'goods_receipt') return { ...event, url: `/inventory/goods-receipts/${id}` };
  return { ...event, reference, drawer_source: event.type, drawer_id: id };
}

/** The latest payments of customers in the order of their recording, including voided ones. Checks may be dated ahead. */
export async function recentCollections(db: AppDbTx) {
  const payments = await db.all<Collection>(
    `SELECT latest.id, payment_no, name AS customer_name, amount, status, paid_at
    FROM (SELECT rowid AS position, * FROM payments ORDER BY rowid DESC LIMIT 5) latest
    LEFT JOIN customers ON customers.id = customer_id
    ORDER BY position DESC`,
  );
  return payments.map(({ id, payment_no, customer_name, amount, status, paid_at }) => ({
    reference: payment_no ?? id,
    label: customer_name ?? 'Customer',
    amount: pesos(amount),
    status: status === 'void' ? 'Void' : 'Paid',
    status_color: status === 'void' ? 'amber' : 'green',
    date: paid_at,
    drawer_source: 'payment',
    drawer_id: id,
  }));
}
