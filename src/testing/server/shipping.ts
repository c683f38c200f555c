import type { AppDb } from '@/devicedb/AppDb';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { completeOrder } from '@/localapi/orders/completeOrder';
import { saveDraft } from '@/localapi/orders/drafts';
import { cents, pesos } from '@/rules/money';
import type { SalesOrder } from '@/rules/records/SalesOrder';
import { num, record, text } from '@/rules/wire';

import { recordFromDevice } from './answerAsDevice';
import { refuseBlocked } from './customers';

export async function makeShipments(db: AppDb): Promise<void> {
  await db.exec('CREATE TABLE server_shipments (order_id TEXT PRIMARY KEY, warehouse_id TEXT NOT NULL)');
}

/** An order's total may include shipping. */
export function registerShipping(router: Router, device: Router): void {
  for (const [path, save] of [
    ['/orders', saveDraft],
    ['/orders/complete', completeOrder],
  ] as const) {
    router.post(path, async (context) => {
      await refuseBlocked(context);
      const reply = await save(context, shippingOf(context));
      const { id, order } = record<{ id: string; order: unknown }>(reply.data);
      const { warehouse_id: warehouse } = context.body;
      if (typeof warehouse === 'string') {
        const ships = [text(id ?? record<SalesOrder>(order).id), warehouse];
        await context.db.run('INSERT OR IGNORE INTO server_shipments VALUES (?, ?)', ships);
      }
      return reply;
    });
  }
  // Shipping is what remains of the total after the lines and the discount.
  router.get('/orders/:id', async (context) => {
    const order = await recordFromDevice(device, context);
    const goods = cents(num(order.subtotal)) - cents(num(order.discount_amount));
    const [warehouse = null] = await context.db.all(
      `SELECT id, name FROM server_warehouses
      WHERE id = (SELECT warehouse_id FROM server_shipments WHERE order_id = ?)`,
      [text(order.id)],
    );
    const [branch = null] = await context.db.all('SELECT id, name FROM server_branches WHERE is_main = 1');
    return { ...order, warehouse, branch, shipping_amount: pesos(cents(num(order.total)) - goods) };
  });
}

/** In centavos. */
function shippingOf({ body }: RouteContext): number {
  return Math.max(0, cents(num(body.shipping_amount)));
}
