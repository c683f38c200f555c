/*
 * Keeps the invitations to a workspace: creates, lists, renews and cancels them. The handlers
 * check the caller's permission before they touch the database. An invitation is one row that
 * stays until it is cancelled, even past its expiry, and its address counts as taken for that
 * long. Resending and cancelling first look the row up, so that an unknown id is answered as not
 * found.
 */
import type { AppDb } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow, saveRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { trimmed } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import { invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { splitName } from '@/localapi/people/localIdentity';
import { DAY } from '@/rules/businessTime';
import { newId } from '@/rules/newId';

import { knownBranches } from './branches';

/**
 * Counted from the creation or from the latest resend.
 */
const VALID_FOR = 7 * DAY;

interface InvitationRow {
  id: string;
  name: string;
  email: string;
  role_id: string;
  /**
   * Comes from the join with roles in listInvitations, not from a column of the table.
   */
  role_name: string;
  invited_by: string;
  created_at: string;
  expires_at: string;
}

export async function makeInvitations(db: AppDb): Promise<void> {
  // branch_ids holds a JSON array as text. The times are ISO strings in UTC, which sort as text in
  // order of time; the list relies on that.
  await db.exec(`CREATE TABLE server_invitations (
    id TEXT PRIMARY KEY, name TEXT NOT NULL, email TEXT NOT NULL, role_id TEXT NOT NULL, branch_ids TEXT NOT NULL,
    invited_by TEXT NOT NULL, created_at TEXT NOT NULL, expires_at TEXT NOT NULL
  )`);
}

export function registerInvitations(router: Router): void {
  router.post('/users/invite', invite);
  router.get('/users/invitations', listInvitations);
  router.post('/users/invitations/:id/resend', resend);
  router.delete('/users/invitations/:id', cancel);
}

async function invite(context: RouteContext) {
  const caller = requirePermission(context, 'users.manage');
  const { body, db } = context;
  const name = trimmed(body.name) ?? invalid('name', 'The name field is required.');
  // Lower case, so that the comparison below finds an address that was invited before in another
  // spelling.
  const email = trimmed(body.email)?.toLowerCase() ?? invalid('email', 'The email field is required.');
  const id = newId();
  // The checks and the insert share a transaction, so that a failed check stores nothing and the
  // address cannot be taken in between.
  await inTransaction(db, async (tx) => {
    const known = await countRows(
      tx,
      '(SELECT email FROM server_accounts UNION ALL SELECT email FROM server_invitations) WHERE email = ?',
      [email],
    );
    if (known > 0) invalid('email', 'The email has already been taken.');
    const roleId = trimmed(body.role_id) ?? '';
    if ((await countRows(tx, 'roles WHERE id = ?', [roleId])) === 0) {
      invalid('role_id', 'The selected role id is invalid.');
    }
    const branchIds = await knownBranches(tx, body.branch_ids);
    // Tested after the lookup, so what counts is the branches that knownBranches returns, not the
    // length of the list that was sent.
    if (branchIds.length === 0) invalid('branch_ids', 'The branch ids field is required.');
    await insertRow(tx, 'server_invitations', {
      id,
      name,
      email,
      role_id: roleId,
      branch_ids: JSON.stringify(branchIds),
      invited_by: caller.name,
      created_at: new Date().toISOString(),
      expires_at: expiry(),
    });
  });
  return ok({ data: { id } }, 201);
}

async function listInvitations(context: RouteContext) {
  requirePermission(context, 'users.read');
  const { db, query } = context;
  // The left join keeps an invitation whose role no longer exists, so the rows agree with the
  // total, which is counted without the join.
  const page = await readPage<InvitationRow>(db, query, {
    perPage: 20,
    total: await countRows(db, 'server_invitations'),
    sql: `SELECT server_invitations.*, roles.name AS role_name
      FROM server_invitations LEFT JOIN roles ON roles.id = role_id
      ORDER BY server_invitations.created_at DESC LIMIT ? OFFSET ?`,
  });
  return { ...page, data: page.data.map((row) => invitationRecord(row)) };
}

function invitationRecord(row: InvitationRow) {
  const { role_id: id, role_name: name, invited_by: inviter, ...invitation } = row;
  return { ...invitation, role: { id, name }, invited_by: splitName(inviter), accepted_at: null };
}

async function resend(context: RouteContext) {
  requirePermission(context, 'users.manage');
  // Changes the expiry alone. An invitation made on the 1st runs to the 8th; resent on the 6th, it
  // runs to the 13th. One that has already expired becomes valid again in the same way.
  await saveRow(context.db, 'server_invitations', await findInvitation(context), { expires_at: expiry() });
}

async function cancel(context: RouteContext) {
  requirePermission(context, 'users.manage');
  await context.db.run('DELETE FROM server_invitations WHERE id = ?', [await findInvitation(context)]);
}

async function findInvitation({ db, params }: RouteContext): Promise<string> {
  const [found] = await db.all<{ id: string }>('SELECT id FROM server_invitations WHERE id = ?', [params.id ?? '']);
  return found?.id ?? notFound('Invitation');
}

function expiry(): string {
  return new Date(Date.now() + VALID_FOR).toISOString();
}
