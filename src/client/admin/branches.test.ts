/*
 * Checks that saving a branch also renames it in the signed-in session, with the HTTP calls
 * stubbed out.
 */
import { afterEach, expect, test, vi } from 'vitest';

import { api } from '@/client/http/api';
import { currentBranch } from '@/client/session/currentBranch';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { guest } from '@/testing/guest';

import { NEW_BRANCH, saveBranch } from './branches';

// The session store and the spies on the shared `api` outlive a test, so both are put back.
afterEach(() => {
  vi.restoreAllMocks();
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
});

test('receipts use the current name of a branch', async () => {
  const branches = [{ id: 'main', name: 'Corner Store', is_main: true }];
  useTerminalAuth.setState({ user: guest({ branches }), branchId: 'main' });
  vi.spyOn(api, 'get').mockResolvedValue({ data: [] });
  vi.spyOn(api, 'put').mockResolvedValue({ data: null });
  await saveBranch({ ...NEW_BRANCH, id: 'other', name: 'Davao' }, '');
  // The spaces are typed on purpose: the session must get the trimmed name. Neither draft has an
  // `opened` state, so its name counts as changed.
  await saveBranch({ ...NEW_BRANCH, id: 'main', name: ' Quezon City ' }, '');
  expect(currentBranch(useTerminalAuth.getState())).toBe('Quezon City');
});
