import { requirePermission } from '@/localapi/core/guards';
import type { RouteContext, Router } from '@/localapi/core/Router';

import { discountRecord, isUsable, listDiscountRows, visibleIn, type DiscountTypeRow } from './discountTypes';
import { readSince, serverTime, startOfChanges } from './syncCursor';

/** A register that has no copy yet sends a time before this one. */
const FIRST_CURSORS_END = Date.parse('1971-01-01T00:00:00Z');

export function registerDiscountSync(router: Router): void {
  router.get('/discount-types/for-module/:module', syncDiscounts);
}

/** The discounts of a module: all of them, or those that have changed since a given time. */
async function syncDiscounts(context: RouteContext) {
  requirePermission(context, 'pos.transactions.create', 'orders.create');
  const { module = '' } = context.params;
  const isOffered = (discount: DiscountTypeRow) => isUsable(discount) && visibleIn(discount, module);
  const reply = { server_time: serverTime() };
  const rows = await listDiscountRows(context.db);
  const since = readSince(context.query);
  if (since === null || since <= FIRST_CURSORS_END) {
    return { data: rows.filter(isOffered).map(discountRecord), removed_ids: [], ...reply };
  }
  const start = startOfChanges(since);
  const changed = rows.filter(({ updated_at: at }) => at !== null && Date.parse(at) >= start);
  return {
    data: changed.filter(isOffered).map(discountRecord),
    removed_ids: changed.filter((discount) => !isOffered(discount)).map(({ id }) => id),
    ...reply,
  };
}
