import type { Router } from '@/localapi/core/Router';

import { registerCheckout } from './checkoutRoute';
import { registerQuote } from './quoteRoute';
import { registerReturnsList } from './returnsList';
import { registerSaleReturns } from './saleReturns';
import { registerSaleRecords } from './saleRoutes';
import { registerSalesFeed } from './salesFeed';
import { registerSaleVoids } from './saleVoids';
import { registerShifts } from './shiftRoutes';

/** The register's routes. */
export function registerSales(router: Router): void {
  registerShifts(router);
  registerSaleVoids(router);
  registerSaleReturns(router);
  registerReturnsList(router);
  registerQuote(router);
  registerCheckout(router);
  registerSaleRecords(router);
  registerSalesFeed(router);
}
