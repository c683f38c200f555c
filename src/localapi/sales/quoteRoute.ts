import { requirePermission } from '@/localapi/core/guards';
import type { RouteContext, Router } from '@/localapi/core/Router';

import { priceCart, quoteBody } from './cartPricing';

export function registerQuote(router: Router): void {
  router.post('/pos/quote', quoteCart);
}

async function quoteCart(context: RouteContext) {
  requirePermission(context, 'pos.transactions.create');
  return { data: quoteBody(await priceCart(context.db, context.body, false)) };
}
