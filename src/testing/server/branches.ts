/*
 * Stores the branches of a workspace and who works in them, and tells other code which branch a
 * request concerns. The admin routes list, create, change and delete branches; each write checks
 * for the owner and then runs in a transaction, so its checks and its changes stand or fall
 * together. The code keeps one branch marked as main: marking another clears the old mark, and the
 * main branch can be neither unmarked nor deleted.
 */
import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow, saveRow } from '@/devicedb/rows';
import { givenFilters } from '@/localapi/core/givenFilters';
import { signedIn } from '@/localapi/core/guards';
import { bool, firstParam, likePattern, trimmed } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { LOCAL_BRANCH_ID } from '@/localapi/people/localIdentity';
import type { JsonObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';
import { isOwner } from '@/rules/permissions';
import type { AuthUser } from '@/rules/records/AuthUser';

/**
 * Text columns used both to build the table and to read a request's body, so a name added here
 * reaches both.
 */
const TEXTS = [
  'code',
  'address_line1',
  'address_line2',
  'city',
  'state',
  'country',
  'postal_code',
  'doh_certificate_no',
  'health_region',
  'phic_accreditation_no',
  'phone',
  'email',
] as const;

interface BranchRow {
  id: string;
  name: string;
  is_main: number;
  is_active: number;
}

/** A workspace begins with its main branch. */
export async function makeBranches(db: AppDb, name: string): Promise<void> {
  await db.exec(`
    CREATE TABLE server_branches (
      id TEXT PRIMARY KEY, name TEXT NOT NULL, ${TEXTS.map((column) => `${column} TEXT`).join(', ')},
      is_main INTEGER NOT NULL, is_active INTEGER NOT NULL
    );
    CREATE TABLE server_user_branches (user_id TEXT, branch_id TEXT, PRIMARY KEY (user_id, branch_id));
  `);
  // This fixed id is also what currentBranch falls back to.
  await insertRow(db, 'server_branches', { id: LOCAL_BRANCH_ID, name, code: 'MAIN', is_main: 1, is_active: 1 });
}

export function registerBranches(router: Router): void {
  router.get('/admin/branches', listBranches);
  router.post('/admin/branches', createBranch);
  router.put('/admin/branches/:id', updateBranch);
  router.delete('/admin/branches/:id', deleteBranch);
}

/** Where somebody works. */
export async function branchesOf(db: AppDbTx, userId: string): Promise<AuthUser['branches']> {
  const found = await db.all<BranchRow>(
    `SELECT id, name, is_main FROM server_branches
    WHERE id IN (SELECT branch_id FROM server_user_branches WHERE user_id = ?)
    ORDER BY is_main DESC, name`,
    [userId],
  );
  return found.map(({ id, name, is_main: isMain }) => ({ id, name, is_main: isMain === 1 }));
}

export async function assignBranchesTx(tx: AppDbTx, userId: string, branchIds: readonly string[]): Promise<void> {
  // The given list replaces the old one, so an empty or wholly unknown list leaves the person
  // without branches.
  await tx.run('DELETE FROM server_user_branches WHERE user_id = ?', [userId]);
  // The lookup returns each branch once, so a repeated id can't break the primary key.
  for (const id of await knownBranches(tx, branchIds)) {
    await insertRow(tx, 'server_user_branches', { user_id: userId, branch_id: id });
  }
}

export async function knownBranches(db: AppDbTx, value: unknown): Promise<string[]> {
  // Anything but an array counts as an empty list. Ids that match no branch drop out silently, and
  // the result follows the table, not the order given.
  const ids = JSON.stringify(Array.isArray(value) ? value : []);
  const found = await db.all<BranchRow>('SELECT id FROM server_branches WHERE id IN (SELECT value FROM json_each(?))', [
    ids,
  ]);
  return found.map(({ id }) => id);
}

/** The branch that a request concerns: the session's own, or the main one. */
export async function currentBranch({ db, headers }: RouteContext): Promise<string> {
  // A missing header becomes null in the JSON array and matches no row, so the fallback below
  // applies just as for an unknown id.
  const [id] = await knownBranches(db, [headers['x-branch-id']]);
  return id ?? LOCAL_BRANCH_ID;
}

/** Permissions that only a server has aren't part of these roles: the owner of the workspace has them. */
export function requireOwner(context: RouteContext): void {
  if (!isOwner(signedIn(context).permissions)) fail(403, 'This action is unauthorized.');
}

async function listBranches(context: RouteContext) {
  signedIn(context);
  const { db, query } = context;
  const search = trimmed(firstParam(query.search));
  const active = firstParam(query.is_active);
  // concat_ws skips nulls, so a branch without a code or city can still be found by name. The line
  // break between the values keeps an ordinary search from matching across two of them.
  const { where, params } = givenFilters([
    ["concat_ws(char(10), name, code, city) LIKE ? ESCAPE '!'", search && likePattern(search)],
    ['is_active = ?', active === undefined ? null : Number(bool(active))],
  ]);
  // In the subquery, id is the branch's, as server_user_branches has no column of that name.
  const page = await readPage<BranchRow>(db, query, {
    perPage: 20,
    total: await countRows(db, `server_branches WHERE ${where}`, params),
    params,
    sql: `SELECT *, (SELECT count(*) FROM server_user_branches WHERE branch_id = id) AS users_count
      FROM server_branches WHERE ${where} ORDER BY is_main DESC, name COLLATE NOCASE LIMIT ? OFFSET ?`,
  });
  const data = page.data.map((row) => ({ ...row, is_main: row.is_main === 1, is_active: row.is_active === 1 }));
  return { ...page, data };
}

async function createBranch(context: RouteContext) {
  requireOwner(context);
  const id = newId();
  await inTransaction(context.db, async (tx) => {
    // A missing name throws here, before the old main branch loses its mark.
    const branch = readBranch(context.body);
    if (branch.is_main) await tx.run('UPDATE server_branches SET is_main = 0');
    await insertRow(tx, 'server_branches', { id, ...branch });
  });
  return ok({ data: { id } }, 201);
}

async function updateBranch(context: RouteContext) {
  requireOwner(context);
  const { body, db, params } = context;
  await inTransaction(db, async (tx) => {
    const { id, is_main: isMain } = await findBranch(tx, params.id);
    const branch = readBranch(body);
    if (isMain === 1 && !branch.is_main) invalid('is_main', 'Make another branch the main branch instead.');
    // The mark is cleared everywhere before the save sets it on this branch, also when it was main
    // already. In the other order the save's mark would be wiped.
    if (branch.is_main) await tx.run('UPDATE server_branches SET is_main = 0');
    await saveRow(tx, 'server_branches', id, branch);
  });
}

async function deleteBranch(context: RouteContext) {
  requireOwner(context);
  const { db, params } = context;
  await inTransaction(db, async (tx) => {
    const { id, is_main: isMain } = await findBranch(tx, params.id);
    if (isMain === 1) fail(422, 'The main branch cannot be deleted.');
    if ((await countRows(tx, 'server_user_branches WHERE branch_id = ?', [id])) > 0) {
      fail(422, 'This branch still has users.');
    }
    await tx.run('DELETE FROM server_branches WHERE id = ?', [id]);
  });
}

async function findBranch(tx: AppDbTx, id = ''): Promise<BranchRow> {
  const [branch] = await tx.all<BranchRow>('SELECT * FROM server_branches WHERE id = ?', [id]);
  return branch ?? notFound('Branch');
}

/**
 * Create and update both take the full set of columns from the body, so an update also passes on
 * the fields that a caller leaves out.
 */
function readBranch(body: JsonObject) {
  return {
    name: trimmed(body.name) ?? invalid('name', 'The name field is required.'),
    ...Object.fromEntries(TEXTS.map((column) => [column, trimmed(body[column])])),
    is_main: Number(bool(body.is_main)),
    is_active: Number(bool(body.is_active)),
  };
}
