import { afterAll, beforeAll, expect, test } from 'vitest';

import type { PermissionRow } from '@/client/admin/roles';
import { setActiveMode } from '@/rules/activeMode';
import { LOCAL_CATALOG } from '@/rules/permissions';

import { actionLabel, moduleName } from './permissionLabels';
import {
  buildModel,
  buildPresets,
  countIn,
  LEVELS,
  levelAvailable,
  levelOf,
  sameSet,
  tierOf,
  withLevel,
  withUnseen,
  type PermissionModule,
} from './permissionModel';
import { diffLines, riskyLines, summaryOf } from './permissionWords';

beforeAll(() => setActiveMode('offline'));
afterAll(() => setActiveMode(null));

const row = (id: string): PermissionRow => {
  const [module = '', ...action] = id.split('.');
  return { id, module, action: action.join('.') };
};
const rows = LOCAL_CATALOG.map((id) => row(id));
const moduleOf = (key: string): PermissionModule => {
  const found = buildModel(rows).modules.find((module) => module.key === key);
  if (!found) throw new Error(`No module ${key}`);
  return found;
};

test('the rights of a local shop stand in four areas', () => {
  const { areas, modules, allIds } = buildModel(rows);
  expect(areas.map(({ label, modules: own }) => [label, own.map(({ name }) => name).join(', ')])).toEqual([
    ['Sales & customers', 'Credit notes, Customers, Loyalty, Orders, Payments, POS sync, Pricing'],
    ['Products & stock', 'Categories, Distribution, Inventory, Products'],
    ['Money', 'Approvals, Bank accounts, Expenses, Reports'],
    ['Administration', 'Dashboard, Roles, Settings, Users'],
  ]);
  expect([modules.length, allIds.toSorted()]).toEqual([19, [...LOCAL_CATALOG].toSorted()]);
  expect(moduleOf('pos').actions.map(({ label, tier }) => `${tier} ${label}`)).toEqual([
    '0 Session read',
    '0 Transactions read',
    '1 Session close',
    '1 Session open',
    '1 Transactions create',
    '1 Transactions return',
    '2 Batch override',
    '2 Price override',
    '2 Transactions return approve',
    '2 Transactions void',
    '2 Transactions void approve',
  ]);
});

test('unknown permissions are actions of the administration', () => {
  const { areas } = buildModel([
    { id: 'x', module: null, action: '' },
    { id: 'y', module: 'clinic_staff', action: 'read' },
  ]);
  expect(areas).toMatchObject([
    { id: 'care', modules: [{ name: 'Medical staff' }] },
    { id: 'admin', modules: [{ key: 'other', name: 'Other', actions: [{ id: 'x', label: '', tier: 1 }] }] },
  ]);
});

test.each([
  ['config.read', 0],
  ['view', 0],
  ['void.approve', 2],
  ['branch.manage', 2],
  ['approve_adjustment', 2],
  ['price.override', 2],
  ['Delete', 1],
  ['undelete', 1],
  ['act', 1],
  ['recall', 1],
  ['return', 1],
])('"%s" is of tier %i', (action, tier) => {
  expect(tierOf(action)).toBe(tier);
});

test.each([
  ['credit_notes', 'apply', 'Apply to orders', 'Apply to invoices'],
  ['orders', 'cancel', 'Cancel / void orders', 'Cancel'],
  ['inventory', 'adjust', 'Request stock adjustment', 'Request stock adjustment'],
  ['pos', 'price.override', 'Price override', 'Price override'],
])('%s %s reads "%s", and online "%s"', (module, action, local, online) => {
  expect(actionLabel(action, module)).toBe(local);
  setActiveMode('online');
  expect(actionLabel(action, module)).toBe(online);
  setActiveMode('offline');
});

test('a module without a name of its own is called by its key', () => {
  expect(['pos.transactions', 'other', 'stock_takes'].map(moduleName)).toEqual([
    'POS · Transactions',
    'Other',
    'Stock takes',
  ]);
});

test.each([
  ['distribution', 'none view edit'],
  ['pricing', 'none view full'],
  ['bank_accounts', 'none view full'],
  ['reports', 'none view'],
  ['customers', 'none view edit full'],
])('%s offers %s', (key, levels) => {
  const offered = LEVELS.filter(({ value }) => levelAvailable(moduleOf(key), value));
  expect(offered.map(({ value }) => value).join(' ')).toBe(levels);
});

test.each([
  ['customers', [], 'none', 'No access'],
  ['customers', ['read'], 'view', 'Can see'],
  ['customers', ['create', 'read'], 'custom', 'Can see and add'],
  ['customers', ['read', 'create', 'update', 'delete'], 'full', 'Can do everything: see, add, edit and delete'],
  ['loyalty', ['read'], 'custom', 'Can see'],
  ['distribution', ['view', 'export', 'recall'], 'edit', 'Can do everything: see, export and recall batches'],
])('%s with %j stands at "%s": %s', (key, actions, level, summary) => {
  const selection = new Set(actions.map((action) => `${key}.${action}`));
  expect([levelOf(moduleOf(key), selection), summaryOf(moduleOf(key), selection)]).toEqual([level, summary]);
});

test('a level replaces what its modules had, and leaves the others', () => {
  const before = new Set(['products.read', 'reports.read', 'pricing.manage']);
  const after = withLevel(before, [moduleOf('pricing'), moduleOf('reports')], 'edit');
  expect([...after].toSorted()).toEqual(['pricing.read', 'products.read', 'reports.read']);
  expect(before.size).toBe(3);
  expect(countIn([moduleOf('pricing'), moduleOf('reports')], after)).toEqual({ granted: 2, total: 3 });
});

test('a role keeps the rights that its editor doesn’t show', () => {
  const model = buildModel([row('orders.read'), row('orders.create')]);
  expect(withUnseen(model, ['orders.create'], ['pharmacy.dispense', 'orders.read'])).toEqual([
    'orders.create',
    'pharmacy.dispense',
  ]);
});

test('the templates allow what their names say', () => {
  const { modules } = buildModel(rows);
  const presets = buildPresets(modules);
  expect(presets.map(({ label, ids }) => `${label} ${ids.size}`)).toEqual([
    'Full access 80',
    'Branch manager 67',
    'Cashier 13',
    'Accountant 28',
    'View only 21',
  ]);
  const [, , cashier] = presets.map(({ ids }) => ids);
  expect(sameSet(new Set([...(cashier ?? [])].toReversed()), cashier ?? new Set())).toBe(true);
  expect(sameSet(new Set(['a']), new Set(['b']))).toBe(false);
});

test('changes and risks are listed module by module', () => {
  const modules = [moduleOf('customers'), moduleOf('products')];
  const now = new Set(['customers.read', 'customers.delete', 'products.read']);
  const saved = new Set(['customers.read', 'customers.create', 'customers.update', 'products.read']);
  expect(diffLines(modules, now, saved)).toEqual([
    { key: 'customers+', sign: '+', mod: 'Customers', text: 'can now delete' },
    { key: 'customers−', sign: '−', mod: 'Customers', text: 'can no longer add and edit' },
  ]);
  expect(riskyLines(modules, now)).toEqual([{ key: 'customers', mod: 'Customers', text: '— delete' }]);
});
