import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, likePattern, metaPage, pageParams, str } from '@/localapi/core/params';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import type { SalesFeedRow } from '@/rules/PosTransaction';

/** What each value of `voided` keeps of the register's sales and of the orders; any other value keeps everything. */
const KEPT = new Map([
  ['exclude', { pos: "status <> 'voided'", order: "status <> 'cancelled'" }],
  ['only', { pos: "status = 'voided'", order: "status = 'cancelled'" }],
  ['pending', { pos: "void_status = 'pending'", order: 'FALSE' }],
]);

export function registerSalesFeed(router: Router): void {
  router.get('/reports/sales/transactions', listFeed);
}

/** Register sales and orders in one list, newest first. A discarded draft was never a sale. */
async function listFeed(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const { page, perPage } = pageParams(query);
  const { pos, order, params } = feedFilters(query);
  const [rows, [count]] = await Promise.all([
    db.all<SalesFeedRow>(
      `SELECT feed.id, reference_no, transacted_at, ifnull(customers.name, walk_in_name) AS customer_name,
        NULL AS branch_name, total_amount / 100.0 AS total_amount, status, payment_status, void_status, source,
        iif(source = 'pos',
          (SELECT count(*) FROM pos_transaction_items WHERE transaction_id = feed.id),
          (SELECT count(*) FROM order_items WHERE order_id = feed.id)
        ) AS item_count
      FROM (
        SELECT 'pos' AS source, id, transaction_no AS reference_no, transacted_at, customer_id,
          customer_name AS walk_in_name, total_amount, status, 'paid' AS payment_status, void_status, rowid AS position
        FROM pos_transactions WHERE ${pos}
        UNION ALL
        SELECT 'order', id, order_no, order_date, customer_id, NULL, total_amount,
          iif(status = 'cancelled', 'voided', 'completed'),
          CASE
            WHEN status = 'cancelled' THEN 'unpaid'
            WHEN amount_paid >= total_amount THEN 'paid'
            WHEN amount_paid > 0 THEN 'partial'
            ELSE 'unpaid'
          END, NULL, rowid
        FROM orders WHERE ${order}
        ORDER BY transacted_at DESC, position DESC LIMIT ? OFFSET ?
      ) AS feed LEFT JOIN customers ON customers.id = customer_id
      ORDER BY transacted_at DESC, position DESC`,
      [...params, perPage, (page - 1) * perPage],
    ),
    db.all<{ total: number }>(
      `SELECT (SELECT count(*) FROM pos_transactions WHERE ${pos}) + (SELECT count(*) FROM orders WHERE ${order}) AS total`,
      params,
    ),
  ]);
  return metaPage(rows, count?.total ?? 0, page, perPage);
}

function feedFilters(query: Query) {
  const { from = '', to = '9' } = dayWindow(query.from, query.to);
  const source = firstParam(query.source);
  const kept = KEPT.get(firstParam(query.voided) ?? '');
  const search = str(firstParam(query.search));
  const named = "customer_id IN (SELECT id FROM customers WHERE name LIKE ?3 ESCAPE '!')";
  const pos = [
    'transacted_at >= ?1 AND transacted_at < ?2',
    source === 'order' && 'FALSE',
    kept?.pos,
    search && `(transaction_no LIKE ?3 ESCAPE '!' OR customer_name LIKE ?3 ESCAPE '!' OR ${named})`,
  ];
  const order = [
    'order_date >= ?1 AND order_date < ?2',
    "(status NOT IN ('pending', 'cancelled') OR voided_at IS NOT NULL)",
    source === 'pos' && 'FALSE',
    kept?.order,
    search && `(order_no LIKE ?3 ESCAPE '!' OR ${named})`,
  ];
  return {
    pos: pos.filter(Boolean).join(' AND '),
    order: order.filter(Boolean).join(' AND '),
    params: search ? [from, to, likePattern(search)] : [from, to],
  };
}
