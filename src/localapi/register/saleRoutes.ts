import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, likePattern, trimmed } from '@/localapi/core/params';
import { readLongPage } from '@/localapi/core/readInParts';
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
  const page = await readLongPage<SaleRow>(db, query, {
    table: 'pos_transactions',
    period: dayWindow(query.from, query.to),
    ...saleFilters(query),
    sql: saleRowsSql,
    perPage: 30,
  });
  return { ...page, data: await saleRecords(db, page.data) };
}

async function showSale(context: RouteContext) {
  requirePermission(context, 'pos.transactions.read');
  return (await transactionJson(context.db, context.params.id ?? '')) ?? notFound('Transaction');
}

function saleFilters(query: Query) {
  const status = trimmed(firstParam(query.status));
  const search = trimmed(firstParam(query.search));
  const shift = trimmed(firstParam(query.session_id));
  const customer = trimmed(firstParam(query.customer_id));
  const filters = givenFilters([
    status === 'void_pending' ? ['void_status = ?', 'pending'] : ['status = ?', status],
    ['shift_id = ?', shift],
    ['customer_id = ?', customer],
    ['cashier_id = ?', trimmed(firstParam(query.cashier_id))],
    ["transaction_no LIKE ? ESCAPE '!'", search && likePattern(search)],
  ]);
  const isIndexed = shift || customer || status === 'void_pending';
  return { ...filters, isSearch: !isIndexed && filters.where !== 'TRUE' };
}
