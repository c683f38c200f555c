import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, likePattern, trimmed } from '@/localapi/core/params';
import { readLongPage } from '@/localapi/core/readInParts';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import { customerRef } from '@/localapi/customers/customerRecord';
import { loadCustomer } from '@/localapi/customers/customers';
import { customerNamedSql } from '@/localapi/customers/foundCustomers';
import { OPEN_ORDERS, orderDocRaw, type OrderRow } from '@/localapi/customers/orderAccount';
import { PERMISSIONS } from '@/rules/permissions';

import { completeOrder } from './completeOrder';
import { checkCredit, creditCheckRecord } from './creditCheck';
import { saveDraft } from './drafts';
import { orderDetail, orderDocument, orderRecord, orderRowsSql, type ListedOrder } from './orderRecords';
import { changeStatus } from './orderStatus';
import { deleteOrder, voidOrder } from './orderVoids';

export function registerOrders(router: Router): void {
  router.get('/orders', listOrders);
  router.get('/orders/payable', listPayable);
  router.post('/orders', saveDraft);
  router.post('/orders/complete', completeOrder);
  router.get('/orders/:id', showOrder);
  router.get('/orders/:id/document', showDocument);
  router.get('/orders/:id/credit-check', showCreditCheck);
  router.put('/orders/:id/status', changeStatus);
  router.post('/orders/:id/void', voidOrder);
  router.delete('/orders/:id', deleteOrder);
}

async function listOrders(context: RouteContext) {
  requirePermission(context, 'orders.read');
  const { db, query } = context;
  const page = await readLongPage<ListedOrder>(db, query, {
    table: 'orders',
    period: dayWindow(query.from, query.to),
    ...orderFilters(query),
    sql: orderRowsSql,
  });
  return { ...page, data: page.data.map((order) => orderRecord(order)) };
}

function orderFilters(query: Query) {
  const search = trimmed(firstParam(query.search));
  const customer = trimmed(firstParam(query.customer_id));
  const filters = givenFilters([
    // First, so that ?1 is its value.
    [`(order_no LIKE ?1 ESCAPE '!' OR ${customerNamedSql('?1')})`, search && likePattern(search)],
    ['status = ?', trimmed(firstParam(query.status))],
    ['customer_id = ?', customer],
  ]);
  return { ...filters, isSearch: search !== null && customer === null };
}

/** What a customer, or a credit note, can pay. */
async function listPayable(context: RouteContext) {
  requirePermission(context, PERMISSIONS.arCollect, PERMISSIONS.creditNotesApply);
  const { db, query } = context;
  const customerId = firstParam(query.customer_id) ?? '';
  const [customer, orders] = await Promise.all([
    loadCustomer(db, customerId),
    db.all<OrderRow>(`SELECT * FROM ${OPEN_ORDERS}`, [customerId]),
  ]);
  const shown = customer && customerRef(customer);
  return { data: orders.map((order) => Object.assign(orderDocRaw(order), { customer: shown })) };
}

async function showOrder(context: RouteContext) {
  requirePermission(context, 'orders.read');
  return orderDetail(context.db, context.params.id ?? '');
}

async function showDocument(context: RouteContext) {
  requirePermission(context, 'orders.read');
  return orderDocument(context.db, context.params.id ?? '');
}

async function showCreditCheck(context: RouteContext) {
  requirePermission(context, 'orders.read');
  return creditCheckRecord(await checkCredit(context.db, context.params.id));
}
