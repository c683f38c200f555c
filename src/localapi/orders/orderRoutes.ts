import { requirePermission } from '@/localapi/core/guards';
import type { RouteContext, Router } from '@/localapi/core/Router';

import { checkCredit, creditCheckRecord } from './creditCheck';
import { saveDraft } from './drafts';
import { orderDetail, orderDocument } from './orderRecords';
import { changeStatus } from './orderStatus';

export function registerOrders(router: Router): void {
  router.post('/orders', saveDraft);
  router.get('/orders/:id', showOrder);
  router.get('/orders/:id/document', showDocument);
  router.get('/orders/:id/credit-check', showCreditCheck);
  router.put('/orders/:id/status', changeStatus);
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
