import type { AppDbTx } from '@/devicedb/AppDb';
import { fortnights } from '@/localapi/core/fortnights';
import { requirePermission } from '@/localapi/core/guards';
import { lastRow } from '@/localapi/core/longTables';
import { dayWindow, firstParam, likePattern, metaPage, pageParams, str } from '@/localapi/core/params';
import { readRow } from '@/localapi/core/readRow';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import { POSTED_SQL } from '@/localapi/customers/orderAccount';
import { daysLater } from '@/rules/businessTime';
import type { SalesFeedRow } from '@/rules/records/PosTransaction';

/** Which sales and orders remain for each value of `voided`. Any other value keeps all of them. */
const KEPT = new Map([
  ['exclude', { pos: "status <> 'voided'", order: "status <> 'cancelled'" }],
  ['only', { pos: "status = 'voided'", order: "status = 'cancelled'" }],
  ['pending', { pos: "void_status = 'pending'", order: 'FALSE' }],
]);

/** A cheap phone searches fewer sales and orders than this in less than 200 milliseconds. */
const FEW = 10_000;

export function registerSalesFeed(router: Router): void {
  router.get('/reports/sales/transactions', listFeed);
}

/** Register sales and orders in one list, newest first. A deleted draft was never a sale. */
async function listFeed(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const { page, perPage } = pageParams(query);
  const { pos, order, search } = feedFilters(query);
  // A search reads all rows, so it does that once for both the page and the total. Without one, an index gives each of
  // them faster.
  const found = search
    ? { kept: 'MATERIALIZED', total: '(SELECT count(*) FROM found)' }
    : {
        kept: 'NOT MATERIALIZED',
        total: `(SELECT count(*) FROM pos_transactions WHERE ${pos}) + (SELECT count(*) FROM orders WHERE ${order})`,
      };
  const sql = `WITH named AS MATERIALIZED (SELECT id FROM customers WHERE name LIKE ?3 ESCAPE '!'),
    found (source, position, at) AS ${found.kept} (
      SELECT 'pos', rowid, transacted_at FROM pos_transactions WHERE ${pos}
      UNION ALL
      SELECT 'order', rowid, order_date FROM orders WHERE ${order}
    )
    SELECT counted.total, source, ifnull(sales.id, orders.id) AS id, ifnull(transaction_no, order_no) AS reference_no,
      at AS transacted_at, ifnull(customers.name, sales.customer_name) AS customer_name, NULL AS branch_name,
      ifnull(sales.total_amount, orders.total_amount) / 100.0 AS total_amount,
      iif('voided' = sales.status OR 'cancelled' = orders.status, 'voided', 'completed') AS status,
      CASE
        WHEN source = 'pos' OR orders.status <> 'cancelled' AND amount_paid >= orders.total_amount THEN 'paid'
        WHEN orders.status <> 'cancelled' AND amount_paid > 0 THEN 'partial'
        ELSE 'unpaid'
      END AS payment_status,
      void_status,
      iif(source = 'pos',
        (SELECT count(*) FROM pos_transaction_items WHERE transaction_id = sales.id),
        (SELECT count(*) FROM order_items WHERE order_id = orders.id)
      ) AS item_count
    FROM (SELECT ${found.total} AS total) AS counted
    LEFT JOIN (SELECT * FROM found ORDER BY at DESC, position DESC LIMIT ?4 OFFSET ?5) AS page
    LEFT JOIN pos_transactions sales ON source = 'pos' AND sales.rowid = position
    LEFT JOIN orders ON source = 'order' AND orders.rowid = position
    LEFT JOIN customers ON customers.id = ifnull(sales.customer_id, orders.customer_id)
    ORDER BY at DESC, position DESC`;
  const sales: SalesFeedRow[] = [];
  let total = 0;
  let skipped = (page - 1) * perPage;
  const window = await readWindow(db, query);
  const [sold, ordered] = await Promise.all([lastRow(db, 'pos_transactions'), lastRow(db, 'orders')]);
  const parts = sold + ordered < FEW ? [window] : [...fortnights(window, 4)].reverse();
  for (const { from, to } of parts) {
    const rows = await db.all<SalesFeedRow & { total: number }>(sql, [
      from,
      to,
      search && likePattern(search),
      perPage - sales.length,
      skipped,
    ]);
    const counted = rows[0]?.total ?? 0;
    total += counted;
    skipped = Math.max(0, skipped - counted);
    // Where nothing belongs on the page, there is the total alone.
    for (const { total: _, ...sale } of rows) if (sale.id !== null) sales.push(sale);
  }
  return metaPage(sales, total, page, perPage);
}

/** The chosen days. A side that is left open ends with the first or the last that there is. */
async function readWindow(db: AppDbTx, query: Query): Promise<{ from: string; to: string }> {
  const { from, to } = dayWindow(query.from, query.to);
  if (from !== undefined && to !== undefined) return { from, to };
  const { first, last } = await readRow<Record<'first' | 'last', string | null>>(
    db,
    `SELECT min(first) AS first, max(last) AS last FROM (
      SELECT (SELECT min(transacted_at) FROM pos_transactions) AS first,
        (SELECT max(transacted_at) FROM pos_transactions) AS last
      UNION ALL SELECT (SELECT min(order_date) FROM orders), (SELECT max(order_date) FROM orders)
    )`,
  );
  return { from: from ?? first ?? '', to: to ?? daysLater(last ?? new Date().toISOString(), 1) };
}

/** The conditions read the beginning, the end and the search as ?1, ?2 and ?3. */
function feedFilters(query: Query) {
  const source = firstParam(query.source);
  const kept = KEPT.get(firstParam(query.voided) ?? '');
  const search = str(firstParam(query.search));
  const named = 'customer_id IN named';
  const pos = [
    'transacted_at >= ?1 AND transacted_at < ?2',
    source === 'order' && 'FALSE',
    kept?.pos,
    search && `(transaction_no LIKE ?3 ESCAPE '!' OR customer_name LIKE ?3 ESCAPE '!' OR ${named})`,
  ];
  const order = [
    'order_date >= ?1 AND order_date < ?2',
    `(${POSTED_SQL} OR voided_at IS NOT NULL)`,
    source === 'pos' && 'FALSE',
    kept?.order,
    search && `(order_no LIKE ?3 ESCAPE '!' OR ${named})`,
  ];
  return { pos: pos.filter(Boolean).join(' AND '), order: order.filter(Boolean).join(' AND '), search };
}
