import { expect, test } from 'vitest';

import { permissionAllowed, type Permission } from './permissions';

test.each<[string[], Permission | '*', boolean]>([
  [['*'], 'bank_accounts.manage', true],
  [['reports.read', '*'], 'users.manage', true],
  [['expenses.void'], 'expenses.void', true],
  [['expenses.void.approve'], 'expenses.void', false],
  [['expenses.void'], 'expenses.void.approve', false],
  [['settings.manage'], 'settings.read', false],
  [['pos.transactions.create'], '*', false],
  [[], 'reports.read', false],
])('%j allows %s: %s', (granted, permission, allowed) => {
  expect(permissionAllowed(granted, permission)).toBe(allowed);
  expect(permissionAllowed(new Set(granted), permission)).toBe(allowed);
});
