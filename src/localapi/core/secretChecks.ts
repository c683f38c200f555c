import type { AppDb } from '@/devicedb/AppDb';

import { verifySecret, type SecretHash } from './secrets';
import type { SessionUser } from './SessionUser';
import { throttled } from './throttle';
import { getSessionUser, loginKey } from './users';

/** The user when the secret is theirs and they are active. */
export async function verifyUserLogin(db: AppDb, userId: string, secret: string): Promise<SessionUser | null> {
  const [stored] = await db.all<SecretHash>(
    `SELECT secret_salt AS salt, secret_hash AS hash, secret_rounds AS rounds
    FROM users WHERE id = ? AND is_active = 1`,
    [userId],
  );
  if (!stored) return null;
  return throttled(db, loginKey(userId), async () =>
    (await verifySecret(secret, stored)) ? getSessionUser(db, userId) : null,
  );
}

/** An active user with this PIN who holds the permission; "*" asks for an owner. All approvals share one throttle. */
export async function findApprover(db: AppDb, pin: string, permission: string): Promise<SessionUser | null> {
  return throttled(db, 'approver', async () => {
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
  });
}
