import { afterEach, expect, test } from 'vitest';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { setActiveMode } from '@/rules/activeMode';
import { formatDayKey } from '@/rules/displayPrefs';
import { guest } from '@/testing/guest';

import { patchAuthTenant } from './patchAuthTenant';

const tenant = () => useTerminalAuth.getState().user?.tenant;

afterEach(() => {
  setActiveMode(null);
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
});

test('the session follows what was saved, and keeps the rest', () => {
  patchAuthTenant({ name: 'Nobody is signed in' });
  expect(useTerminalAuth.getState().user).toBeNull();

  const preferences = { currency: 'PHP', receipt_footer: 'Salamat!' };
  const branches = [{ id: 'main', name: 'Old name', is_main: true }];
  useTerminalAuth.setState({ user: guest({ branches, tenant: { name: 'Old name', logo_url: 'a.png', preferences } }) });
  patchAuthTenant({ name: 'Botika', vat_registered: true, logo_url: null });
  expect(tenant()).toEqual({ name: 'Botika', vat_registered: true, logo_url: null, preferences });
  expect(useTerminalAuth.getState().user?.branches).toEqual(branches);

  patchAuthTenant({ preferences: { date_format: 'DD/MM/YYYY' } });
  expect(tenant()).toMatchObject({ name: 'Botika', preferences: { ...preferences, date_format: 'DD/MM/YYYY' } });
  expect(formatDayKey('2027-06-07')).toBe('07/06/2027');
});

test('the branch of a device takes the new name of its shop', () => {
  setActiveMode('offline');
  const branches = [{ id: 'main', name: 'Old name', is_main: true }];
  useTerminalAuth.setState({ user: guest({ branches, tenant: { name: 'Old name' } }) });
  patchAuthTenant({ name: 'Botika' });
  expect(useTerminalAuth.getState().user?.branches).toEqual([{ id: 'main', name: 'Botika', is_main: true }]);
});
