import type { AppDb } from '@/devicedb/AppDb';
import { requirePermission, signedIn } from '@/localapi/core/guards';
import { fail, invalid } from '@/localapi/core/replies';
import type { RouteContext } from '@/localapi/core/Router';
import type { SessionUser } from '@/localapi/core/SessionUser';
import type { Permission } from '@/rules/permissions';

import { isPin, verifySecret, type SecretHash } from './secrets';
import { throttled } from './throttle';
import { getSessionUser } from './users';

const APPROVER_PIN_HEADER = 'x-approver-pin';

/** Lets a manager's PIN replace the caller's missing permission. What the request records then names the manager. */
export async function requireApprover(context: RouteContext, permission: Permission): Promise<SessionUser> {
  const pin = context.headers[APPROVER_PIN_HEADER];
  if (pin === undefined) return requirePermission(context, permission);
  signedIn(context);
  if (!isPin(pin)) invalid('approver_pin', 'The PIN must be between 4 and 6 digits.');
  const approver = await findApprover(context.db, pin, permission);
  if (!approver) {
    fail(403, 'Invalid PIN, or that user cannot approve this request.', undefined, 'INVALID_APPROVER_PIN');
  }
  context.user = approver;
  return approver;
}

/** An active user with this PIN and this permission; "*" asks for an owner. All approvals share one throttle. */
export async function findApprover(db: AppDb, pin: string, permission: Permission | '*'): Promise<SessionUser | null> {
  return throttled(db, 'approver', () => findByPin(db, pin, permission), { isShared: true });
}

async function findByPin(db: AppDb, pin: string, permission: Permission | '*'): Promise<SessionUser | null> {
  const candidates = await db.all<SecretHash & { id: string }>(
    `SELECT id, secret_salt AS salt, secret_hash AS hash, secret_rounds AS rounds
    FROM users
    WHERE is_active = 1 AND EXISTS (
      SELECT 1 FROM role_permissions WHERE role_id = users.role_id AND permission IN ('*', ?)
    )`,
    [permission],
  );
  for (const candidate of candidates) {
    if (await verifySecret(pin, candidate)) return getSessionUser(db, candidate.id);
  }
  return null;
}
