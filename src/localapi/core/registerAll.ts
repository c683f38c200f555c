import { registerDashboard } from '@/localapi/reports/dashboardRoute';
import { registerLoyalty } from '@/localapi/sales/loyaltyRoutes';
import { registerSales } from '@/localapi/sales/registerSales';
import { registerAdjustments } from '@/localapi/stock/adjustmentRoutes';
import { registerApprovals } from '@/localapi/stock/approvalRoutes';
import { registerCategories } from '@/localapi/stock/categoryRoutes';
import { registerDiscountSync } from '@/localapi/stock/discountSync';
import { registerDiscountTypes } from '@/localapi/stock/discountTypeRoutes';
import { registerExpiry } from '@/localapi/stock/expiryRoutes';
import { registerMovements } from '@/localapi/stock/movementRoutes';
import { registerPriceLevels } from '@/localapi/stock/priceLevelRoutes';
import { registerPriceSnapshot } from '@/localapi/stock/priceSnapshot';
import { registerProductImport } from '@/localapi/stock/productImportRoutes';
import { registerProducts } from '@/localapi/stock/productRoutes';
import { registerProductStock } from '@/localapi/stock/productStockRoutes';
import { registerProductSync } from '@/localapi/stock/productSync';
import { registerStock } from '@/localapi/stock/stockRoutes';
import { registerUnits } from '@/localapi/stock/unitRoutes';

import { registerBankAccounts } from './bankAccountRoutes';
import { registerBranches } from './branchRoutes';
import { registerPaymentMethods } from './paymentMethodRoutes';
import { registerRoles } from './roleRoutes';
import type { Router } from './Router';
import { registerSearch } from './searchRoute';
import { registerSession } from './sessionRoutes';
import { registerSettings } from './settingsRoutes';
import { registerUsers } from './userRoutes';

/** Every route of the local backend. Between equally literal patterns the one registered first wins. */
export function registerAll(router: Router): Router {
  registerSession(router);
  registerDashboard(router);
  registerProducts(router);
  registerProductStock(router);
  registerProductImport(router);
  registerCategories(router);
  registerUnits(router);
  registerPriceLevels(router);
  registerDiscountTypes(router);
  registerDiscountSync(router);
  registerProductSync(router);
  registerPriceSnapshot(router);
  registerSales(router);
  registerStock(router);
  registerMovements(router);
  registerExpiry(router);
  registerAdjustments(router);
  registerLoyalty(router);
  registerApprovals(router);
  registerPaymentMethods(router);
  registerBankAccounts(router);
  registerBranches(router);
  registerUsers(router);
  registerRoles(router);
  registerSettings(router);
  registerSearch(router);
  return router;
}
