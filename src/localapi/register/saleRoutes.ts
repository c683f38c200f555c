import type { AppDb } from '@/devicedb/AppDb';
import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, likePattern, pageParams, paginate, str } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import { notFound } from '@/localapi/core/replies';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';

import { saleRecords, saleRowsSql, transactionJson, type SaleRow } from './saleRecords';

const PER_PAGE = 30;

export function registerSaleRecords(router: Router): void {
  router.get('/pos/transactions', listSales);
  router.get('/pos/transactions/:id', showSale);
}

async function listSales(context: RouteContext) {
  requirePermission(context, 'pos.transactions.read');
  const { db, query } = context;
  if (str(firstParam(query.search)) !== null) return searchSales(db, query);
  const { where, params } = saleFilters(query);
  const found = await readPage<SaleRow>(db, query, {
    perPage: PER_PAGE,
    total: await countRows(db, `pos_transactions WHERE ${where}`, params),
    params,
    sql: saleRowsSql(where),
  });
  return { ...found, data: await saleRecords(db, found.data) };
}

/** No index helps with a search. It reads every sale, but only once for both the total and the page. */
async function searchSales(db: AppDb, query: Query) {
  const { page, perPage } = pageParams(query, PER_PAGE);
  const { where, params } = saleFilters(query);
  const [found] = await db.all<{ total: number; positions: string }>(
    `WITH found AS MATERIALIZED (SELECT rowid AS position, transacted_at FROM pos_transactions WHERE ${where})
    SELECT (SELECT count(*) FROM found) AS total, json_group_array(position) AS positions
    FROM (SELECT position FROM found ORDER BY transacted_at DESC, position DESC LIMIT ? OFFSET ?)`,
    [...params, perPage, (page - 1) * perPage],
  );
  const { total = 0, positions = '[]' } = found ?? {};
  const rows = await db.all<SaleRow>(saleRowsSql('rowid IN (SELECT value FROM json_each(?))'), [positions, perPage, 0]);
  return paginate(await saleRecords(db, rows), total, page, perPage);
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
