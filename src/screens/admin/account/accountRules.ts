/*
 * Decides when the name, secret and email forms of the account page are ready to save. The
 * functions only look at the drafts and change nothing, so they can run on every render.
 */
import type { NewSecret } from '@/client/admin/profile';
import { isEmail } from '@/rules/isEmail';
import type { AuthUser } from '@/rules/records/AuthUser';

/** A device's PIN or password, and the password of an account on a server. */
export const SHORTEST_SECRET = { pin: 4, password: 6, account: 8 } as const;
export type SecretKind = keyof typeof SHORTEST_SECRET;

export const CODE_LENGTH = 6;

export function isNewName(
  { first, last }: { first: string; last: string },
  { first_name, last_name }: Pick<AuthUser, 'first_name' | 'last_name'>,
): boolean {
  // Only the typed side is trimmed. The stored names are compared as they are.
  return first.trim() !== '' && (first.trim() !== first_name || last.trim() !== last_name);
}

export function isCompleteSecret({ current, next, confirmation, otp }: NewSecret, kind: SecretKind): boolean {
  // Only an account waits for the code. For a PIN or a device password, an empty `otp` counts as
  // confirmed.
  const confirmed = kind !== 'account' || otp.length === CODE_LENGTH;
  // Nothing is trimmed here, since a blank can be part of a password.
  return current !== '' && next.length >= SHORTEST_SECRET[kind] && confirmation === next && confirmed;
}

export function isNewEmail({ email, otp }: { email: string; otp: string }): boolean {
  return isEmail(email) && otp.length === CODE_LENGTH;
}
