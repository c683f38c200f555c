import type { AuthState } from './storedSession';

/**
 * The owner of a session's pages and results, or "" while nobody is signed in. An expired session still belongs to its
 * person.
 */
export function ownerOf({ tenant, user }: Pick<AuthState, 'tenant' | 'user'>): string {
  return user ? `${tenant} ${user.id}` : '';
}
