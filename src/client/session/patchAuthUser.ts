import type { AuthUser } from '@/rules/records/AuthUser';

import { useTerminalAuth } from './useTerminalAuth';

type Person = Pick<AuthUser, 'first_name' | 'last_name' | 'secret_method'>;

/** Changes the signed-in user wherever it shows, unless somebody else has signed in by now. */
export function patchAuthUser(id: AuthUser['id'], change: Partial<Person>): void {
  useTerminalAuth.setState(({ user }) => ({ user: user?.id === id ? { ...user, ...change } : user }));
}
