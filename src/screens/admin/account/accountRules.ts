import type { NewSecret } from '@/client/admin/profile';
import type { AuthUser } from '@/rules/records/AuthUser';

export const SHORTEST_SECRET = { pin: 4, password: 6 } as const;

export function isNewName(
  { first, last }: { first: string; last: string },
  { first_name, last_name }: Pick<AuthUser, 'first_name' | 'last_name'>,
): boolean {
  return first.trim() !== '' && (first.trim() !== first_name || last.trim() !== last_name);
}

export function isCompleteSecret({ current, next, confirmation }: NewSecret, method: 'pin' | 'password'): boolean {
  return current !== '' && next.length >= SHORTEST_SECRET[method] && confirmation === next;
}
