import { afterEach, expect, test } from 'vitest';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { setActiveMode } from '@/rules/activeMode';
import type { AuthUser } from '@/rules/records/AuthUser';

import { changeDraft, discardDraft, isDirty, useUnsaved } from './drafts';

const saved = { name: 'Corner Store', tin: '' };

const signIn = (id: string, tenant = 'local') => {
  const user: AuthUser = {
    id,
    first_name: '',
    last_name: '',
    email: '',
    is_tenant_admin: true,
    role: null,
    branches: [],
    tenant: { name: 'Shop' },
    modules: {},
  };
  useTerminalAuth.setState({ user, tenant });
};
const lock = () => useTerminalAuth.setState({ user: null, tenant: null });

afterEach(() => {
  lock();
  setActiveMode(null);
});

test('a draft is laid over what is saved, and is clean once it says the same', () => {
  changeDraft('company', saved, { tin: '123' });
  changeDraft('company', saved, { name: 'New name' });
  expect(useUnsaved.getState().company).toEqual({ name: 'New name', tin: '123' });
  changeDraft('company', saved, saved);
  expect(isDirty(useUnsaved.getState().company, saved)).toBe(false);
  expect(isDirty({ ...saved, more: 1 }, saved)).toBe(true);
  discardDraft('company');
  expect(useUnsaved.getState()).toEqual({});
});

test.each([
  ['the same user unlocks', () => signIn('ana'), true],
  ['another user unlocks', () => signIn('ben'), false],
  ['the user signs in to another workspace', () => signIn('ana', 'other'), false],
  [
    'the user comes in by the other mode',
    () => {
      setActiveMode('offline');
      signIn('ana');
    },
    false,
  ],
])('after a lock, when %s', (_case, comeIn, kept) => {
  signIn('ana');
  changeDraft('company', saved, { tin: '123' });
  lock();
  comeIn();
  expect('company' in useUnsaved.getState()).toBe(kept);
});
