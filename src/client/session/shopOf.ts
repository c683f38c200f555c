import type { AuthState } from './storedSession';

/** Identifies the shop of a session: two workspaces may give their branches the same id. */
export function shopOf({ tenant, branchId }: Pick<AuthState, 'tenant' | 'branchId'>): string {
  return `${tenant ?? ''}/${branchId ?? ''}`;
}
