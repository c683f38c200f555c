import { afterEach, expect, test } from 'vitest';

import { receivingNeeds } from '@/client/inventory/goodsReceipts';
import { userHasAll } from '@/client/session/access';
import { setActiveMode } from '@/rules/activeMode';
import type { AuthUser } from '@/rules/records/AuthUser';
import { guest } from '@/testing/guest';

import { MODULES, type ModuleKey } from './modules';
import { groupOfPath, isModuleActive, refusedModule, visibleGroup, visibleSidebar } from './navigation';

const owner = (modules: AuthUser['modules'] = {}) => guest({ is_tenant_admin: true, modules });
const holding = (...names: string[]) => guest({ role: { permissions: names.map((name) => ({ name })) } });

afterEach(() => setActiveMode(null));

function offered(user: AuthUser | null): string[] {
  return Object.values(MODULES)
    .filter(({ show }) => show(user))
    .map(({ key }) => key);
}

test('a role opens what it may, and some modules are open to everybody', () => {
  const forAll = ['pos', 'transactions', 'terminals', 'creditnotes', 'settings'];
  expect(offered(null)).toEqual(forAll);
  expect(offered(holding('roles.read'))).toEqual(forAll);
  expect(offered(holding('roles.read', 'users.read'))).toEqual([...forAll.slice(0, -1), 'users', 'roles', 'settings']);
  expect(offered(owner())).toEqual(Object.keys(MODULES));
  expect(offered(owner({ distribution: false }))).not.toContain('distribution');
});

test('a device of its own has no branches, enrolled tills or invoices', () => {
  setActiveMode('offline');
  const hidden = Object.keys(MODULES).filter((key) => !offered(owner({ invoices: false })).includes(key));
  expect(hidden).toEqual(['terminals', 'branchcatalog', 'invoices', 'branches']);
  expect(offered(owner({ orders: false }))).not.toContain('payments');
  expect(MODULES.receipts.label).toBe('Purchase Order');
});

test.each([
  ['/online/users', holding('products.read'), 'users'],
  ['/online/users', holding('users.read'), undefined],
  ['/online/users', owner(), undefined],
  ['/online/users', null, undefined],
  ['/online/expenses', holding('orders.read'), 'expenses'],
  // A search leads there.
  ['/online/expenses', holding('expenses.read'), undefined],
  ['/online/history', holding(), undefined],
  ['/online/order/7', holding(), undefined],
])('%s refuses those whose menus leave it out', (path, user, key) => {
  expect(refusedModule(user, path)?.key).toBe(key);
});

test('deliveries are offered where they can be saved: on a server that takes a warehouse', () => {
  const porter = holding('inventory.receive', 'products.read');
  expect([offered(porter).includes('receipts'), userHasAll(porter, receivingNeeds())]).toEqual([false, false]);
  setActiveMode('offline');
  expect([offered(porter).includes('receipts'), userHasAll(porter, receivingNeeds())]).toEqual([true, true]);
});

test('menus leave out empty sections', () => {
  const [manage, ...others] = visibleSidebar(guest({}));
  const rows = manage?.rows.map((row) => ('modules' in row ? row.modules.map(({ key }) => key) : row.key));
  expect(rows).toEqual([['creditnotes'], 'transactions', ['pos', 'terminals']]);
  expect(others).toEqual([]);
  expect(visibleGroup(null, 'inventory')).toMatchObject({ items: [], acc: [], after: [], accFirst: true });
  expect(visibleGroup(null, 'elsewhere')).toBeNull();
});

test.each([
  ['/online', 'register'],
  ['/online/hub/finance', 'finance'],
  ['/online/dashboard', 'dashboard'],
  ['/online/products/form', 'inventory'],
  ['/online/history', 'register'],
  ['/online/customer/7', 'manage'],
  ['/online/order/7', 'finance'],
  ['/online/invoice/7', 'finance'],
  ['/online/order-new', 'finance'],
  ['/online/receive-new', 'inventory'],
  ['/online/goods-receipt/7', 'inventory'],
  ['/online/supplier-form', 'inventory'],
  ['/online/account', 'dashboard'],
])('%s belongs to %s', (path, group) => {
  expect(groupOfPath(path)).toBe(group);
});

test.each<[string, ModuleKey[]]>([
  ['/online', ['pos']],
  ['/online/dashboard', []],
  ['/online/products/categories', ['categories']],
  ['/online/products/form', ['products']],
  ['/online/goods-receipt/7', ['receipts']],
  ['/online/order/7', ['orders']],
  ['/online/customer/7', ['customers']],
  ['/online/invoice/7', ['invoices']],
  ['/online/order-new', ['orders', 'neworder']],
])('on %s the menus mark %j', (path, keys) => {
  const active = Object.values(MODULES).filter((module) => isModuleActive(module, path));
  expect(active.map(({ key }) => key)).toEqual(keys);
});
