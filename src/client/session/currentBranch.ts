import type { AuthState } from './storedSession';
import { useTerminalAuth } from './useTerminalAuth';

/** The name of the branch that a session counts for, where a server has named one. */
export function currentBranch({ user, branchId }: Pick<AuthState, 'user' | 'branchId'>): string | undefined {
  return user?.branches.find(({ id }) => id === branchId)?.name;
}

/** Receipts name the branch as it is called now, not as it was when somebody signed in. */
export function renameBranch(id: string, name: string): void {
  useTerminalAuth.setState(({ user }) => ({
    user: user && {
      ...user,
      branches: user.branches.map((branch) => (branch.id === id ? { ...branch, name } : branch)),
    },
  }));
}
