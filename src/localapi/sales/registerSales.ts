import type { Router } from '@/localapi/core/Router';

import { registerShifts } from './shiftRoutes';

/** The register's routes. */
export function registerSales(router: Router): void {
  registerShifts(router);
}
