import { isOwner, permissionAllowed, type Permission } from '@/rules/permissions';

import { fail } from './replies';
import type { RouteContext } from './Router';
import type { SessionUser } from './SessionUser';
import { UserError } from './UserError';

/** Anyone who has permissions, for operations that also run outside of a request. */
export type Actor = Pick<SessionUser, 'id' | 'permissions'>;

/** A domain operation refuses the person who calls it. A request answers this with status 422. */
export class PermissionError extends UserError {
  override name = 'PermissionError';
}

/** The unlocked user. Refuses a request without one, or from a user who has none of the permissions. */
export function requirePermission(context: RouteContext, ...permissions: Permission[]): SessionUser {
  const user = signedIn(context);
  if (!permissions.some((permission) => staffCan(user, permission))) fail(403, 'This action is unauthorized.');
  return user;
}

export function signedIn({ user }: RouteContext): SessionUser {
  return user ?? fail(401, 'Unauthenticated.');
}

export function assertCan(actor: Actor, permission: Permission, message: string): void {
  if (!staffCan(actor, permission)) throw new PermissionError(message);
}

export function staffCan(actor: Actor, permission: Permission): boolean {
  return permissionAllowed(actor.permissions, permission);
}

/** The permissions that the user doesn't have, and therefore can't grant, nor manage people who have them. */
export function beyond(user: Actor, permissions: readonly string[]): string[] {
  return isOwner(user.permissions) ? [] : permissions.filter((name) => !user.permissions.includes(name));
}
