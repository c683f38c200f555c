import type { AuthState } from './storedSession';

/** Whose pages and results a session's are, or "" while nobody is signed in. An expired one is still its person's. */
export function ownerOf({ tenant, user }: Pick<AuthState, 'tenant' | 'user'>): string {
  return user ? `${tenant} ${user.id}` : '';
}
