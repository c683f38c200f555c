import { expect, test } from 'vitest';

import { guest } from '@/testing/guest';

import {
  allowsLowStockOrdering,
  canSellToCustomers,
  channelPriceLevels,
  moduleEnabled,
  userDisplayName,
  userHasPermission,
} from './access';

const prefer = (preferences: object) => guest({ tenant: { name: '', preferences: { ...preferences } } });
const cashier = guest({ role: { permissions: [{ name: 'orders.create' }] } });

test('a permission is held by its exact name, or by administrators', () => {
  expect(userHasPermission(cashier, 'orders.create')).toBe(true);
  const approver = guest({ role: { permissions: [{ name: 'expenses.void.approve' }] } });
  expect(userHasPermission(approver, 'expenses.void')).toBe(false);
  expect(userHasPermission(guest({ is_tenant_admin: true }), 'expenses.void')).toBe(true);
  expect(userHasPermission(null, 'orders.create')).toBe(false);
});

test('only an explicit "false" switches a module off, for administrators too', () => {
  const modules: object = { orders: false, pos: null };
  const admin = guest({ is_tenant_admin: true, modules: { ...modules } });
  expect(['orders', 'pos', 'other'].map((key) => moduleEnabled(admin, key))).toEqual([false, true, true]);
  expect(moduleEnabled(null, 'orders')).toBe(true);
  expect(canSellToCustomers(cashier)).toBe(true);
  expect(canSellToCustomers(admin)).toBe(false);
});

test.each([
  [{ first_name: 'Ana', last_name: 'Cruz' }, 'Ana Cruz'],
  [{ first_name: '', last_name: 'Cruz' }, 'Cruz'],
  [{ first_name: '', last_name: '', email: 'ana@shop.test' }, 'ana@shop.test'],
  [{ first_name: '', last_name: '' }, ''],
])('%j is called %j', (name, shown) => {
  expect(userDisplayName(guest(name))).toBe(shown);
});

test('preferences of another kind count as none', () => {
  expect(channelPriceLevels(prefer({ pos_default_price_level_id: 7, order_default_price_level_id: 'dealer' }))).toEqual(
    { pos: null, order: 'dealer' },
  );
  expect(channelPriceLevels(null)).toEqual({ pos: null, order: null });
  const allowed = [true, 1, '1', 'true', 'yes', 0, undefined].map((allow_low_stock_ordering) =>
    allowsLowStockOrdering(prefer({ allow_low_stock_ordering })),
  );
  expect(allowed).toEqual([true, true, true, true, false, false, false]);
});
