import type { AppDb } from '@/devicedb/AppDb';
import type { SessionUser } from '@/localapi/core/SessionUser';

import { verifySecret, type SecretHash } from './secrets';
import { throttled } from './throttle';
import { getSessionUser, loginKey } from './users';

/** The user if the secret is theirs and they are active. */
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
