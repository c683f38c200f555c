import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { allowsOversell } from '@/devicedb/tenant';
import { requirePermission } from '@/localapi/core/guards';
import { fail, ok } from '@/localapi/core/replies';
import { requestId } from '@/localapi/core/requestId';
import type { RouteContext } from '@/localapi/core/Router';
import { readReservations, unreserved } from '@/localapi/stock/availability';
import { readStocks, todayKey } from '@/localapi/stock/lots';
import { QTY_TOLERANCE } from '@/localapi/stock/movements';
import { baseQuantity } from '@/rules/baseQuantity';
import type { JsonObject } from '@/rules/jsonObject';
import { pesos } from '@/rules/money';
import { PERMISSIONS } from '@/rules/permissions';
import { roundQty } from '@/rules/roundQty';
import { computeSale } from '@/rules/saleCalculator';

import { insertOrderTx, readOrderRequest } from './newOrder';
import type { OrderLine } from './orderLines';

/**
 * Reserves goods for a customer without selling anything yet. A repeated request is answered with its draft. Shipping
 * is in centavos; a device charges none.
 */
export async function saveDraft(context: RouteContext, shipping = 0) {
  const user = requirePermission(context, PERMISSIONS.ordersManage);
  const { body, db } = context;
  const id = await requestId(context);
  const draft = await inTransaction(
    db,
    async (tx) => (await getSavedOrder(tx, id)) ?? (await createDraftTx(tx, body, { id, userId: user.id, shipping })),
  );
  const { order_no, status, total_amount: total } = draft;
  return ok({ id, order_no, total: pesos(total), status }, 201);
}

/** The order that an earlier request with the same key has created, or null. */
export async function getSavedOrder(tx: AppDbTx, id: string) {
  const [order] = await tx.all<{ order_no: string; status: string; total_amount: number }>(
    'SELECT order_no, status, total_amount FROM orders WHERE id = ?',
    [id],
  );
  return order ?? null;
}

/** The register's copy of the catalogue shows what is left, and asks which stock has changed. */
export async function markGoodsChanged(tx: AppDbTx, orderId: string): Promise<void> {
  await tx.run(
    'UPDATE inventory SET updated_at = ? WHERE product_id IN (SELECT product_id FROM order_items WHERE order_id = ?)',
    [new Date().toISOString(), orderId],
  );
}

async function createDraftTx(
  tx: AppDbTx,
  body: JsonObject,
  { id, userId, shipping }: { id: string; userId: string; shipping: number },
) {
  const request = await readOrderRequest(tx, body);
  const computed = computeSale(request.lines);
  const total = computed.total + shipping;
  if (!(await allowsOversell(tx))) await assertLeft(tx, request.lines);
  const status = 'pending';
  const orderNo = await insertOrderTx(tx, request, { ...computed, total }, { id, status, created_by: userId });
  await markGoodsChanged(tx, id);
  return { order_no: orderNo, status, total_amount: total };
}

/** Refuses the first product of which all lines together need more than is left. */
async function assertLeft(tx: AppDbTx, lines: readonly OrderLine[]): Promise<void> {
  const asked = new Map<string, { name: string; quantity: number }>();
  for (const { productId, productName: name, isTrackable, quantity, packSize } of lines) {
    if (!isTrackable) continue;
    const before = asked.get(productId)?.quantity ?? 0;
    asked.set(productId, { name, quantity: roundQty(before + baseQuantity(quantity, packSize)) });
  }
  const [stocks, reservations] = await Promise.all([readStocks(tx, [...asked.keys()]), readReservations(tx)]);
  for (const [id, stock] of stocks) {
    const { name = '', quantity = 0 } = asked.get(id) ?? {};
    const reserved = reservations.get(id) ?? 0;
    const left = unreserved(stock, reserved, todayKey());
    if (quantity <= left + QTY_TOLERANCE) continue;
    const held = reserved > 0 ? ' (the rest is held by other draft orders)' : '';
    fail(422, `Not enough ${name} for this order: ${Math.max(0, left)} available${held}, ${quantity} asked.`, {
      items: ['Not enough stock.'],
    });
  }
}
