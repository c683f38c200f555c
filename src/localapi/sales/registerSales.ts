import type { Router } from '@/localapi/core/Router';

import { registerQuote } from './quoteRoute';
import { registerSaleRecords } from './saleRoutes';
import { registerSalesFeed } from './salesFeed';
import { registerShifts } from './shiftRoutes';

/** The register's routes. */
export function registerSales(router: Router): void {
  registerShifts(router);
  registerQuote(router);
  registerSaleRecords(router);
  registerSalesFeed(router);
}
