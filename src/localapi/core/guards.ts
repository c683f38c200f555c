import { permissionAllowed } from '@/rules/permissions';

import { fail } from './replies';
import type { RouteContext } from './Router';
import type { SessionUser } from './SessionUser';

/** Refuses a request without an unlocked user or whose user lacks the permission. */
export function requirePermission(context: RouteContext, permission: string): void {
  need(context, permission);
}

/** The same guard, for handlers that go on with the user. */
export function need(context: RouteContext, permission: string): SessionUser {
  const user = signedIn(context);
  if (!permissionAllowed(user.permissions, permission)) fail(403, 'This action is unauthorized.');
  return user;
}

export function signedIn({ user }: RouteContext): SessionUser {
  return user ?? fail(401, 'Unauthenticated.');
}
