import type { AppDb } from '@/devicedb/AppDb';
import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, likePattern, pageParams, paginate, str } from '@/localapi/core/params';
import { countRows } from '@/localapi/core/readPage';
import { notFound } from '@/localapi/core/replies';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';

import { listTransactionRows, transactionJson } from './saleRecords';

export function registerSaleRecords(router: Router): void {
  router.get('/pos/transactions', listSales);
  router.get('/pos/transactions/:id', showSale);
}

async function listSales(context: RouteContext) {
  requirePermission(context, 'pos.transactions.read');
  const { db, query } = context;
  const { page, perPage } = pageParams(query, 30);
  const filter = saleFilters(query);
  if (str(firstParam(query.search)) !== null) return searchSales(db, filter, page, perPage);
  const [sales, total] = await Promise.all([
    listTransactionRows(db, filter, { page, perPage }),
    countRows(db, `pos_transactions WHERE ${filter.where}`, filter.params),
  ]);
  return paginate(sales, total, page, perPage);
}

/** No index helps to search: every sale is read, but once, for the total and the page. */
async function searchSales(db: AppDb, filter: ReturnType<typeof saleFilters>, page: number, perPage: number) {
  const [found] = await db.all<{ total: number; positions: string }>(
    `WITH found AS MATERIALIZED (SELECT rowid AS position, transacted_at FROM pos_transactions WHERE ${filter.where})
    SELECT (SELECT count(*) FROM found) AS total, json_group_array(position) AS positions
    FROM (SELECT position FROM found ORDER BY transacted_at DESC, position DESC LIMIT ? OFFSET ?)`,
    [...filter.params, perPage, (page - 1) * perPage],
  );
  const { total = 0, positions = '[]' } = found ?? {};
  const onPage = { where: 'rowid IN (SELECT value FROM json_each(?))', params: [positions] };
  return paginate(await listTransactionRows(db, onPage, { page: 1, perPage }), total, page, perPage);
}

async function showSale(context: RouteContext) {
  requirePermission(context, 'pos.transactions.read');
  return (await transactionJson(context.db, context.params.id ?? '')) ?? notFound('Transaction');
}

function saleFilters(query: Query) {
  const { from, to } = dayWindow(query.from, query.to);
  const status = str(firstParam(query.status));
  const search = str(firstParam(query.search));
  return givenFilters([
    status === 'void_pending' ? ['void_status = ?', 'pending'] : ['status = ?', status],
    ['shift_id = ?', str(firstParam(query.session_id))],
    ['customer_id = ?', str(firstParam(query.customer_id))],
    ['cashier_id = ?', str(firstParam(query.cashier_id))],
    ["transaction_no LIKE ? ESCAPE '!'", search && likePattern(search)],
    ['transacted_at >= ?', from],
    ['transacted_at < ?', to],
  ]);
}
