import type { AuthState } from './storedSession';

/** The name of the branch that a session counts for, where a server has named one. */
export function currentBranch({ user, branchId }: Pick<AuthState, 'user' | 'branchId'>): string | undefined {
  return user?.branches.find(({ id }) => id === branchId)?.name;
}
