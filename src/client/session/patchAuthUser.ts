import type { AuthUser } from '@/rules/records/AuthUser';

import { useTerminalAuth } from './useTerminalAuth';

type Person = Pick<AuthUser, 'first_name' | 'last_name' | 'secret_method'>;

/** Every place that names the signed-in user reads it from the session, where somebody else may be by now. */
export function patchAuthUser(id: AuthUser['id'], change: Partial<Person>): void {
  useTerminalAuth.setState(({ user }) => ({ user: user?.id === id ? { ...user, ...change } : user }));
}
