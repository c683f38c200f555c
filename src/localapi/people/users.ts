import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { OWNER_RECOVERY_KV } from '@/devicedb/backup/dataTables';
import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow, saveRow } from '@/devicedb/rows';
import { staffCan } from '@/localapi/core/guards';
import { notFound } from '@/localapi/core/replies';
import type { LocalUser, SessionUser } from '@/localapi/core/SessionUser';
import { UserError } from '@/localapi/core/UserError';
import { newId } from '@/rules/newId';
import { isOwner, PERMISSIONS } from '@/rules/permissions';

import { hashSecret, validateSecret, type SecretHash, type SecretMethod } from './secrets';
import { forgetAttempts } from './throttle';
import { visibleName } from './visibleName';

/** Who makes the change: a user, or the system before anyone has signed in and for a user's own secret. */
type Actor = SessionUser | 'bootstrap';

type NewUser = { name: string; roleId: string; method: SecretMethod };

interface UserRow {
  id: string;
  name: string;
  role_id: string;
  role_name: string;
  is_active: number;
  secret_method: SecretMethod;
}

const USER_COLUMNS = 'users.id, users.name, role_id, roles.name AS role_name, is_active, secret_method';

export async function hasAnyUser(db: AppDbTx): Promise<boolean> {
  return (await db.all('SELECT 1 FROM users LIMIT 1')).length > 0;
}

export async function listUsers(db: AppDbTx, { activeOnly = false } = {}): Promise<LocalUser[]> {
  const rows = await db.all<UserRow>(
    `SELECT ${USER_COLUMNS} FROM users JOIN roles ON roles.id = role_id
    WHERE is_active >= ? ORDER BY users.name COLLATE NOCASE`,
    [activeOnly ? 1 : 0],
  );
  return rows.map((row) => toLocalUser(row));
}

export async function getSessionUser(db: AppDbTx, id: string): Promise<SessionUser | null> {
  const [row] = await db.all<UserRow & { permissions: string }>(
    `SELECT ${USER_COLUMNS},
      (SELECT json_group_array(permission) FROM role_permissions WHERE role_id = roles.id) AS permissions
    FROM users JOIN roles ON roles.id = role_id
    WHERE users.id = ?`,
    [id],
  );
  return row ? { ...toLocalUser(row), permissions: JSON.parse(row.permissions) } : null;
}

/** The value if it is the id of a user, active or not. */
export async function knownUserId(db: AppDbTx, value: unknown): Promise<string | null> {
  if (typeof value !== 'string') return null;
  const [user] = await db.all<{ id: string }>('SELECT id FROM users WHERE id = ?', [value]);
  return user?.id ?? null;
}

/**
 * The name in the form to store, or null if it looks like the name of somebody else, who could then be confused with
 * this user. Users can always keep their present name.
 */
export async function freeUserName(db: AppDbTx, wanted: string, present?: LocalUser): Promise<string | null> {
  if (wanted === present?.name) return wanted;
  const name = visibleName(wanted);
  const users = await db.all<{ id: string; name: string }>('SELECT id, name FROM users');
  const isTaken = users.some((user) => user.id !== present?.id && looks(user.name) === looks(name));
  return isTaken ? null : name;
}

/** Case is ignored in all alphabets, which SQLite can't do. */
function looks(name: string): string {
  return visibleName(name).toLowerCase();
}

export async function findUser(db: AppDbTx, id: string | undefined): Promise<SessionUser> {
  return (await getSessionUser(db, id ?? '')) ?? notFound('User');
}

export async function createUser(
  db: AppDb,
  { name, roleId, method, secret, actor }: NewUser & { secret: string; actor: Actor },
): Promise<LocalUser> {
  assertCanManageUsers(actor);
  if (!visibleName(name)) throw new UserError('Name is required.');
  validateSecret(method, secret);
  const secretHash = await hashSecret(secret);
  return inTransaction(db, (tx) => insertUserTx(tx, { name: visibleName(name), roleId, method }, secretHash));
}

/** For callers that have checked the fields, in the same transaction. */
export async function insertUserTx(
  tx: AppDbTx,
  { name, roleId, method }: NewUser,
  secretHash: SecretHash,
): Promise<LocalUser> {
  const id = newId();
  const now = new Date().toISOString();
  const secret = secretColumns(method, secretHash);
  await insertRow(tx, 'users', { id, name, role_id: roleId, ...secret, created_at: now, updated_at: now });
  return findUser(tx, id);
}

export async function setUserSecret(
  db: AppDb,
  userId: string,
  method: SecretMethod,
  secret: string,
  { actor }: { actor: Actor },
): Promise<void> {
  assertCanManageUsers(actor);
  validateSecret(method, secret);
  const secretHash = await hashSecret(secret);
  await db.transaction((tx) => setUserSecretTx(tx, userId, method, secretHash));
}

/** Forgets failed attempts with the old secret, so that somebody who was locked out can sign in with the new one. */
export async function setUserSecretTx(
  tx: AppDbTx,
  userId: string,
  method: SecretMethod,
  secretHash: SecretHash,
): Promise<void> {
  const secret = secretColumns(method, secretHash);
  await saveRow(tx, 'users', userId, { ...secret, updated_at: new Date().toISOString() });
  await forgetAttempts(tx, loginKey(userId));
}

/** An owner gets a new one at the next sign-in. */
export async function forgetRecoveryCode(tx: AppDbTx): Promise<void> {
  await tx.run('DELETE FROM kv WHERE key = ?', [OWNER_RECOVERY_KV]);
}

/** Refuses a change that would leave the shop without an active owner. */
export async function updateUserTx(
  tx: AppDbTx,
  user: SessionUser,
  change: Partial<Pick<LocalUser, 'name' | 'roleId' | 'isActive'>>,
): Promise<void> {
  const { id, name, roleId, isActive } = { ...user, ...change };
  const state = isActive ? 1 : 0;
  if (isOwner(user.permissions)) {
    // Checked before anything is written: otherwise requests that run in the meantime would find the owner gone and
    // lock the device.
    const owners = await tx.all(
      `SELECT 1 FROM role_permissions AS owner WHERE permission = '*' AND (
        (owner.role_id = ? AND ?)
        OR EXISTS (SELECT 1 FROM users WHERE users.role_id = owner.role_id AND is_active = 1 AND id <> ?)
      ) LIMIT 1`,
      [roleId, state, id],
    );
    if (owners.length === 0) throw new UserError('Keep at least one active Owner.');
    // Whoever was an owner may still have the code, which would make them one again.
    if (roleId !== user.roleId || (user.isActive && !isActive)) await forgetRecoveryCode(tx);
  }
  const updatedAt = new Date().toISOString();
  await saveRow(tx, 'users', id, { name, role_id: roleId, is_active: state, updated_at: updatedAt });
}

/** The throttle of a user's own secret, wherever it is asked for. */
export function loginKey(userId: string): string {
  return `login:${userId}`;
}

export function assertCanManageUsers(actor: Actor): void {
  if (actor !== 'bootstrap' && !staffCan(actor, PERMISSIONS.usersManage)) {
    throw new UserError('You don’t have permission to manage users.');
  }
}

function secretColumns(method: SecretMethod, { salt, hash, rounds }: SecretHash) {
  return { secret_method: method, secret_salt: salt, secret_hash: hash, secret_rounds: rounds };
}

function toLocalUser(row: UserRow): LocalUser {
  return {
    id: row.id,
    name: row.name,
    roleId: row.role_id,
    roleName: row.role_name,
    isActive: row.is_active === 1,
    secretMethod: row.secret_method,
  };
}
