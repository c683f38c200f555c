import { findRows } from '@/localapi/core/longTables';
import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, likePattern, str } from '@/localapi/core/params';
import { readPage } from '@/localapi/core/readPage';
import { notFound } from '@/localapi/core/replies';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';

import { saleRecords, saleRowsSql, transactionJson, type SaleRow } from './saleRecords';

export function registerSaleRecords(router: Router): void {
  router.get('/pos/transactions', listSales);
  router.get('/pos/transactions/:id', showSale);
}

async function listSales(context: RouteContext) {
  requirePermission(context, 'pos.transactions.read');
  const { db, query } = context;
  const { where, params } = saleFilters(query);
  const found = await findRows(db, 'pos_transactions', where, params);
  const page = await readPage<SaleRow>(db, query, { ...found, sql: saleRowsSql(found.where), perPage: 30 });
  return { ...page, data: await saleRecords(db, page.data) };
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
