import type { AppDb } from '@/devicedb/AppDb';
import type { LocalUser } from '@/localapi/core/SessionUser';
import { hasRecoveryCode } from '@/localapi/people/ownerRecovery';
import { listUsers } from '@/localapi/people/users';

/** Who can sign in, and whether a recovery code lets the owner back in. */
export interface People {
  users: readonly LocalUser[];
  resettable: boolean;
}

export async function readPeople(db: AppDb): Promise<People> {
  const [users, resettable] = await Promise.all([listUsers(db, { activeOnly: true }), hasRecoveryCode(db)]);
  return { users, resettable };
}
