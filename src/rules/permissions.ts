/** Grants everything, including permissions that the catalogue doesn't list. Only the Owner role has it. */
export const WILDCARD = '*';

export const ROLE_OWNER = 'role_owner';

/** All permissions that a role of local mode can have. */
export const LOCAL_CATALOG = [
  'customers.read',
  'customers.create',
  'customers.update',
  'customers.delete',
  'products.read',
  'products.create',
  'products.update',
  'products.delete',
  'categories.read',
  'categories.create',
  'categories.update',
  'categories.delete',
  'inventory.read',
  'inventory.receive',
  'inventory.adjust',
  'inventory.approve_adjustment',
  'inventory.dispose',
  'inventory.approve_disposal',
  'inventory.delete',
  'orders.read',
  'orders.create',
  'orders.update',
  'orders.delete',
  'orders.cancel',
  'orders.return',
  'orders.return.approve',
  'payments.read',
  'payments.create',
  'payments.delete',
  'expenses.read',
  'expenses.create',
  'expenses.update',
  'expenses.delete',
  'expenses.approve',
  'expenses.void',
  'expenses.void.approve',
  'reports.read',
  'dashboard.view',
  'settings.read',
  'settings.update',
  'settings.manage',
  'users.read',
  'users.create',
  'users.update',
  'users.delete',
  'users.deactivate',
  'users.manage',
  'roles.read',
  'roles.create',
  'roles.update',
  'roles.delete',
  'pricing.read',
  'pricing.manage',
  'pos.session.read',
  'pos.session.open',
  'pos.session.close',
  'pos.transactions.read',
  'pos.transactions.create',
  'pos.transactions.void',
  'pos.transactions.void.approve',
  'pos.transactions.return',
  'pos.transactions.return.approve',
  'pos.price.override',
  'pos.batch.override',
  'approvals.view',
  'approvals.act',
  'approvals.approve',
  'distribution.view',
  'distribution.export',
  'distribution.recall',
  'loyalty.read',
  'loyalty.adjust',
  'loyalty.config.read',
  'loyalty.config.manage',
  'bank_accounts.view',
  'bank_accounts.manage',
  'credit_notes.view',
  'credit_notes.create',
  'credit_notes.apply',
  'credit_notes.void',
] as const;

export type Permission = (typeof LOCAL_CATALOG)[number];

/** Permissions that only exist on a server, as far as the screens ask for them. */
export type ServerPermission =
  | 'branches.read'
  | 'branches.create'
  | 'branches.update'
  | 'branches.delete'
  | 'products.branch.manage'
  | 'invoices.read'
  | 'invoices.create'
  | 'invoices.void'
  | 'invoices.void.approve';

/** The permissions that local operations ask for. */
export const PERMISSIONS = {
  posSell: 'pos.transactions.create',
  posVoid: 'pos.transactions.void.approve',
  posPriceOverride: 'pos.price.override',
  shiftManage: 'pos.session.open',
  productsManage: 'products.update',
  inventoryReceive: 'inventory.receive',
  inventoryAdjust: 'inventory.adjust',
  inventoryApprove: 'inventory.approve_adjustment',
  inventoryDispose: 'inventory.dispose',
  inventoryApproveDisposal: 'inventory.approve_disposal',
  customersManage: 'customers.update',
  arCollect: 'payments.create',
  paymentsVoid: 'payments.delete',
  creditNotesManage: 'credit_notes.create',
  creditNotesApply: 'credit_notes.apply',
  creditNotesVoid: 'credit_notes.void',
  ordersManage: 'orders.create',
  ordersVoid: 'orders.cancel',
  creditOverride: 'approvals.act',
  returnsProcess: 'pos.transactions.return',
  returnsApprove: 'pos.transactions.return.approve',
  expensesManage: 'expenses.create',
  expensesApprove: 'expenses.void.approve',
  reportsRead: 'reports.read',
  settingsManage: 'settings.manage',
  usersManage: 'users.manage',
} as const satisfies Record<string, Permission>;

export function isOwner(granted: readonly string[]): boolean {
  return granted.includes(WILDCARD);
}

/** No permission implies another, however similar their names are. */
export function permissionAllowed(
  granted: readonly string[] | ReadonlySet<string>,
  permission: Permission | '*',
): boolean {
  return [...granted].some((name) => name === WILDCARD || name === permission);
}
