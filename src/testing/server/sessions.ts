import { getStoreSettings } from '@/devicedb/storeSettings';
import { readTenant } from '@/devicedb/tenant';
import { toAuthUser } from '@/localapi/people/localIdentity';
import { findUser } from '@/localapi/people/users';
import { parseJsonObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';
import type { AuthUser } from '@/rules/records/AuthUser';

import { branchesOf } from './branches';
import { verifyPassword } from './people';
import { emailOf, findAccount, type Workspace } from './workspaces';

export interface Session {
  workspace: string;
  userId: string;
}

export type Answer = [status: number, body: unknown];

const sessions = new Map<string, Session>();

export function sessionOf(authorization: string | undefined): Session | null {
  return sessions.get((authorization ?? '').replace('Bearer ', '')) ?? null;
}

/** One device at a time: a second one is asked first, and `force` ends the session on the other. */
export async function signIn(workspace: Workspace, text: string): Promise<Answer> {
  const { email, password, force } = parseJsonObject(text) ?? {};
  const userId = await findAccount(workspace, String(email));
  if (userId === null || !(await verifyPassword(workspace.db, userId, String(password)))) {
    return [422, { message: 'These credentials do not match our records.' }];
  }
  const isElsewhere = [...sessions.values()].some((session) => session.userId === userId);
  if (isElsewhere && force !== true) {
    return [409, { message: 'This account is signed in on another device.', error_code: 'SESSION_ACTIVE' }];
  }
  endSessions(userId);
  const at = new Date().toISOString();
  await workspace.db.run('UPDATE server_accounts SET last_login_at = ? WHERE user_id = ?', [at, userId]);
  const token = newId();
  sessions.set(token, { workspace: workspace.name, userId });
  return [200, { token, user: await accountRecord(workspace, userId) }];
}

export function signOut(authorization: string | undefined): Answer {
  sessions.delete((authorization ?? '').replace('Bearer ', ''));
  return [200, { message: 'Signed out.' }];
}

export function endSessions(userId: string): void {
  for (const [token, session] of sessions) if (session.userId === userId) sessions.delete(token);
}

/** The local backend's record, with what only a server knows. */
async function accountRecord(workspace: Workspace, userId: string): Promise<AuthUser> {
  const { db, name } = workspace;
  const user = toAuthUser(await findUser(db, userId), await getStoreSettings(db), await readTenant(db));
  return {
    ...user,
    secret_method: 'password',
    email: await emailOf(workspace, userId),
    tenant_id: name,
    branches: await branchesOf(db, userId),
    modules: { pos: true, distribution: true, loyalty: true, animal_bite_center: false, pharmacy: false },
  };
}
