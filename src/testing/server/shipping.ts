import type { RouteContext, Router } from '@/localapi/core/Router';
import { completeOrder } from '@/localapi/orders/completeOrder';
import { saveDraft } from '@/localapi/orders/drafts';
import { cents, pesos } from '@/rules/money';
import { num, record } from '@/rules/wire';

import { answerAsDevice } from './answerAsDevice';
import { refuseBlocked } from './customers';

/** An order's total may hold what its delivery costs. */
export function registerShipping(router: Router, device: Router): void {
  for (const [path, save] of [
    ['/orders', saveDraft],
    ['/orders/complete', completeOrder],
  ] as const) {
    router.post(path, async (context) => {
      await refuseBlocked(context);
      return save(context, shippingOf(context));
    });
  }
  // It is what the lines and the discount leave of the total.
  router.get('/orders/:id', async (context) => {
    const order = record(await answerAsDevice(device, context));
    const goods = cents(num(order.subtotal)) - cents(num(order.discount_amount));
    return { ...order, shipping_amount: pesos(cents(num(order.total)) - goods) };
  });
}

/** In centavos. */
function shippingOf({ body }: RouteContext): number {
  return Math.max(0, cents(num(body.shipping_amount)));
}
