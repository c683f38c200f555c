import { isOwner, permissionAllowed, type Permission } from '@/rules/permissions';

import { fail } from './replies';
import type { RouteContext } from './Router';
import type { SessionUser } from './SessionUser';
import { UserError } from './UserError';

/** Anyone with permissions, in operations that also run outside a request. */
type Actor = Pick<SessionUser, 'permissions'>;

/** A domain operation's refusal of its actor; a request answers it with status 422. */
export class PermissionError extends UserError {
  override name = 'PermissionError';
}

/** The unlocked user; refuses a request without one, or whose user holds none of the permissions. */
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

/** Those of the permissions that the user lacks: a reason not to let them grant these, or manage who holds them. */
export function beyond(user: Actor, permissions: readonly string[]): string[] {
  return isOwner(user.permissions) ? [] : permissions.filter((name) => !user.permissions.includes(name));
}
