/*
 * Extends the device's users with e-mail addresses, branches and a second secret. A user's row has
 * room for one secret: setting a PIN moves the password's hash to server_passwords and puts the
 * PIN in its place, and removing the PIN moves the password back. Checking and changing a password
 * therefore look in that table first. The user routes let the device router do its part, then
 * userRecord adds the account and branches and hides the role that stands for none.
 */
import { inTransaction } from '@/devicedb/inTransaction';
import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { firstParam, slicePage } from '@/localapi/core/params';
import { invalid } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { hashSecret, isPin, secretText, verifySecret, type SecretHash } from '@/localapi/people/secrets';
import { verifyUserLogin } from '@/localapi/people/secretChecks';
import { findUser, setUserSecretTx } from '@/localapi/people/users';
import type { JsonObject } from '@/rules/jsonObject';
import type { RoleRecord } from '@/rules/records/PeopleRecords';
import { listOf, rows, text } from '@/rules/wire';

import { recordFromDevice } from './answerAsDevice';
import { assignBranchesTx, branchesOf } from './branches';

/** Stands for "no role": it has no permissions, and nobody sees it. */
const NO_ROLE = 'server_no_role';

export async function makePeople(db: AppDb): Promise<void> {
  await db.exec(`CREATE TABLE server_passwords (
    user_id TEXT PRIMARY KEY, salt TEXT NOT NULL, hash TEXT NOT NULL, rounds INTEGER NOT NULL
  )`);
  // A real row, so that a user's role_id can refer to it. userRecord and the list of roles keep it
  // out of sight.
  await insertRow(db, 'roles', { id: NO_ROLE, name: NO_ROLE, is_system: 0, created_at: new Date().toISOString() });
}

/** The users of a device, with e-mail addresses, branches, and a PIN beside the password. */
export function registerPeople(router: Router, device: Router): void {
  router.get('/users', async (context) => {
    const { db, query } = context;
    // The caller's search and page are not passed on: they are applied below, once the e-mail
    // addresses have been added.
    const { data } = await recordFromDevice(device, context, { query: { per_page: '500' } });
    const search = (firstParam(query.search) ?? '').trim().toLowerCase();
    const users = await Promise.all(listOf<JsonObject>(data).map((user) => userRecord(db, user)));
    // The line break keeps a search from matching across the end of the name and the start of the
    // address.
    const isFound = ({ name, email }: (typeof users)[number]) => `${name}\n${email}`.toLowerCase().includes(search);
    return { data: slicePage(users.filter(isFound), query, 20) };
  });
  router.get('/users/:id', async (context) => userRecord(context.db, await recordFromDevice(device, context)));
  router.put('/users/:id', async (context) => {
    const { body, db } = context;
    // A role_id of null becomes the hidden role, while a body without the field adds nothing here.
    const role = 'role_id' in body && { role_id: body.role_id ?? NO_ROLE };
    const user = await recordFromDevice(device, context, { body: { ...body, ...role } });
    const branchIds = Array.isArray(body.branch_ids) ? body.branch_ids : [];
    // Runs after the device's save, so if that throws, the branches stay as they were.
    await inTransaction(db, (tx) => assignBranchesTx(tx, text(user.id), branchIds.map(text)));
    return userRecord(db, user);
  });
  router.patch('/users/:id/pos-pin', setPin);
  router.delete('/users/:id/pos-pin', removePin);
  router.get('/admin/roles', async (context) => {
    const { data } = await recordFromDevice(device, context);
    return { data: rows<RoleRecord>(data).filter(({ id }) => id !== NO_ROLE) };
  });
}

async function userRecord(db: AppDbTx, user: Record<string, unknown>) {
  const [account] = await db.all<{ email: string; last_login_at: string | null }>(
    'SELECT email, last_login_at FROM server_accounts WHERE user_id = ?',
    [text(user.id)],
  );
  return {
    ...user,
    name: text(user.name),
    email: account?.email ?? '',
    last_login_at: account?.last_login_at ?? null,
    role: user.role_id === NO_ROLE ? null : user.role,
    branches: await branchesOf(db, text(user.id)),
  };
}

/** If somebody also has a PIN, the password is stored separately. */
export async function verifyPassword(db: AppDb, userId: string, password: string): Promise<boolean> {
  const [kept] = await db.all<SecretHash>(
    `SELECT salt, hash, rounds FROM server_passwords JOIN users ON users.id = user_id
    WHERE user_id = ? AND is_active = 1`,
    [userId],
  );
  // If a row is found, the password is checked against it alone, because the secret in the user's
  // own row is then the PIN.
  return kept ? verifySecret(password, kept) : (await verifyUserLogin(db, userId, password)) !== null;
}

export async function savePassword(db: AppDb, userId: string, password: string): Promise<void> {
  // Hashed before the transaction begins, so that it is not held open meanwhile.
  const secret = await hashSecret(password);
  await inTransaction(db, async (tx) => {
    const [kept] = await tx.all('SELECT 1 FROM server_passwords WHERE user_id = ?', [userId]);
    // Without a row there is no PIN beside the password, so the password belongs in the user's own
    // row.
    if (!kept) {
      await setUserSecretTx(tx, userId, 'password', secret);
      return;
    }
    // Deleted first because user_id is the primary key. The PIN in the user's row is not touched.
    await tx.run('DELETE FROM server_passwords WHERE user_id = ?', [userId]);
    await insertRow(tx, 'server_passwords', { user_id: userId, ...secret });
  });
}

async function setPin(context: RouteContext) {
  requirePermission(context, 'users.manage');
  const { body, db, params } = context;
  const pin = secretText(body.pin);
  if (!isPin(pin)) invalid('pin', 'The pin must be between 4 and 6 digits.');
  if (body.pin_confirmation !== pin) invalid('pin_confirmation', 'The pin confirmation and pin must match.');
  const secret = await hashSecret(pin);
  await inTransaction(db, async (tx) => {
    const { id } = await findUser(tx, params.id);
    // Must run before the PIN overwrites the secret that is copied here. When a PIN is changed,
    // the row already exists and the conflict clause keeps it: after a password and PINs 1111 and
    // 2222, the table still holds the password. Without that clause, the second change would fail
    // on the primary key.
    await tx.run(
      `INSERT INTO server_passwords (user_id, salt, hash, rounds)
      SELECT id, secret_salt, secret_hash, secret_rounds FROM users WHERE id = ? ON CONFLICT DO NOTHING`,
      [id],
    );
    await setUserSecretTx(tx, id, 'pin', secret);
  });
}

async function removePin(context: RouteContext) {
  requirePermission(context, 'users.manage');
  const { db, params } = context;
  await inTransaction(db, async (tx) => {
    const { id } = await findUser(tx, params.id);
    const [kept] = await tx.all<SecretHash>('SELECT salt, hash, rounds FROM server_passwords WHERE user_id = ?', [id]);
    // No row means that there is no PIN to remove. Going on would leave nothing to restore.
    if (!kept) return;
    // Puts the password back over the PIN and then drops the copy. Both happen in one transaction,
    // so a failure in between cannot lose the password.
    await setUserSecretTx(tx, id, 'password', kept);
    await tx.run('DELETE FROM server_passwords WHERE user_id = ?', [id]);
  });
}
