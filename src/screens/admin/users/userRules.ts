import type { Invitation } from '@/client/admin/invitations';
import type { NewPin, NewUser, UserDraft } from '@/client/admin/users';
import { isEmail } from '@/rules/isEmail';
import { SHORTEST_SECRET } from '@/screens/admin/account/accountRules';

type Method = NewUser['method'];

export function newUserErrors({ name, method, secret, confirmation, roleId }: NewUser) {
  return {
    name: missing(name),
    secret: secretError(method, secret),
    confirmation: confirmationError(method, secret, confirmation),
    roleId: missing(roleId),
  };
}

export function invitationErrors({ name, email, roleId, branchIds }: Invitation) {
  return {
    name: missing(name),
    email: missing(email) ?? (isEmail(email) ? undefined : 'Enter a valid email address.'),
    roleId: missing(roleId),
    branchIds: branchIds.length === 0 ? 'At least one branch is required.' : undefined,
  };
}

export function userErrors({ name }: UserDraft) {
  return { name: missing(name) };
}

/** To change one's own PIN, one needs what currently unlocks the device. */
export function pinErrors({ currentPin, pin, pinConfirmation }: NewPin, own: boolean) {
  return {
    currentPin: own ? missing(currentPin) : undefined,
    pin: secretError('pin', pin),
    pinConfirmation: confirmationError('pin', pin, pinConfirmation),
  };
}

function missing(text: string): string | undefined {
  return text.trim() === '' ? '' : undefined;
}

function secretError(method: Method, secret: string): string | undefined {
  const shortest = SHORTEST_SECRET[method];
  if (secret === '' || secret.length >= shortest) return missing(secret);
  return `Use at least ${shortest} ${method === 'pin' ? 'digits' : 'characters'}.`;
}

function confirmationError(method: Method, secret: string, confirmation: string): string | undefined {
  if (confirmation === '' || confirmation === secret) return missing(confirmation);
  return `The two ${method === 'pin' ? 'PIN' : 'password'}s do not match.`;
}
