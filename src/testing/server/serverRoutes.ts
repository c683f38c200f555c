import { Router } from '@/localapi/core/Router';
import { registerAll } from '@/localapi/registerAll';

import { registerApprovals } from './approvals';
import { registerBankAccounts } from './bankAccounts';
import { registerBranchCatalogue } from './branchCatalogue';
import { registerBranches } from './branches';
import { registerCustomerRules } from './customers';
import { registerExpenseReviews } from './expenses';
import { registerInvitations } from './invitations';
import { registerInvoices } from './invoices';
import { registerOfflineSales } from './offlineSales';
import { registerPeople } from './people';
import { registerPrintouts } from './printouts';
import { registerShipping } from './shipping';
import { registerProfile } from './profile';
import { registerVoidRequests } from './voidRequests';
import { registerSupportChat } from './supportChat';
import { registerWarehouses } from './warehouses';

/** Routes that a server answers differently from a device come first, so that they take precedence. */
export function serverRoutes(): Router {
  const router = new Router();
  const device = registerAll(new Router());
  registerBranches(router);
  registerBranchCatalogue(router, withOfflineSales(device));
  registerProfile(router);
  registerPeople(router, device);
  registerInvitations(router);
  registerBankAccounts(router, device);
  registerCustomerRules(router, device);
  registerPrintouts(router, device);
  // The invoiced amount includes shipping.
  const orders = new Router();
  registerShipping(orders, device);
  registerAll(orders);
  registerInvoices(router, orders);
  registerShipping(router, device);
  registerVoidRequests(router, device);
  registerExpenseReviews(router, device);
  registerApprovals(router, device);
  registerSupportChat(router);
  registerWarehouses(router, device);
  registerOfflineSales(router, device);
  return registerAll(router);
}

/** A branch with its own prices accepts them as well. */
function withOfflineSales(device: Router): Router {
  const router = new Router();
  registerOfflineSales(router, device);
  return registerAll(router);
}
