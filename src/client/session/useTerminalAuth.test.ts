import { afterEach, expect, test, vi } from 'vitest';

import { setActiveMode } from '@/rules/activeMode';
import { formatDayKey } from '@/rules/displayPrefs';
import { formatPeso } from '@/rules/money';
import { guest } from '@/testing/guest';

import { setLocalLockHandler, useTerminalAuth } from './useTerminalAuth';

const written = () => [formatPeso(100), formatDayKey('2026-03-02')];

afterEach(() => {
  setActiveMode(null);
  setLocalLockHandler(null);
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
});

test('amounts and dates are written as the workspace of the signed-in user wants them', () => {
  const user = guest({ tenant: { name: 'Corner Store', preferences: { currency: 'USD', date_format: 'YYYY-MM-DD' } } });
  useTerminalAuth.setState({ user });
  expect(written()).toEqual(['$1.00', '2026-03-02']);
  const preferences = { ...user.tenant.preferences, currency: 'SGD' };
  useTerminalAuth.setState({ user: { ...user, tenant: { ...user.tenant, preferences } } });
  expect(written()).toEqual(['S$1.00', '2026-03-02']);
  useTerminalAuth.setState({ user: null });
  expect(written()).toEqual(['₱1.00', '03/02/2026']);
});

test('in local mode every way out of the session is the lock', async () => {
  setActiveMode('offline');
  useTerminalAuth.setState({ token: 'local', user: guest() });
  const { signOut, endSession, expireSession } = useTerminalAuth.getState();
  await signOut();
  const lock = vi.fn<() => void>();
  setLocalLockHandler(lock);
  await signOut();
  endSession();
  expireSession();
  expect(lock).toHaveBeenCalledTimes(3);
  expect(useTerminalAuth.getState()).toMatchObject({ token: 'local', user: { id: 'u1' }, sessionExpired: false });
});

test('a terminal that is chosen again stays as it was', () => {
  const { setTerminal } = useTerminalAuth.getState();
  const counter = { id: 't1', name: 'Counter', code: null };
  setTerminal(counter);
  setTerminal({ ...counter, name: 'Renamed' });
  expect(useTerminalAuth.getState().terminal).toBe(counter);
  setTerminal(null);
  expect(useTerminalAuth.getState().terminal).toBeNull();
});
