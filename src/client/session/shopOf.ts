import type { AuthState } from './storedSession';

/** Which shop a session counts for: two workspaces may call their branches the same. */
export function shopOf({ tenant, branchId }: Pick<AuthState, 'tenant' | 'branchId'>): string {
  return `${tenant ?? ''}/${branchId ?? ''}`;
}
