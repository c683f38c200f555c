import { allPages } from '@/client/http/allPages';
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { putChanges, type Edited } from '@/client/http/putChanges';
import { recordOf } from '@/client/http/recordOf';
import { patchAuthUser } from '@/client/session/patchAuthUser';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { isLocalBackend } from '@/rules/activeMode';
import { personName } from '@/rules/personName';
import type { RoleRecord, UserRecord } from '@/rules/records/PeopleRecords';
import { bool, pageOf, record, rows, str, text, type Page } from '@/rules/wire';

/** Somebody who works in the shop. */
export interface UserRow {
  id: string;
  name: string;
  /** Empty on a device of its own. */
  email: string;
  isActive: boolean;
  /** Signs in with a PIN: on a device of its own instead of a password, otherwise only at the register. */
  hasPosPin: boolean;
  lastLoginAt: string | null;
  role: { id: string; name: string } | null;
  branches: { id: string; name: string }[];
}

export interface UserDraft {
  id: string;
  name: string;
  /** Empty for none, which only a server knows. */
  roleId: string;
  branchIds: readonly string[];
  isActive: boolean;
}

export interface NewUser {
  name: string;
  method: 'pin' | 'password';
  secret: string;
  confirmation: string;
  roleId: string;
}

export const NEW_USER: NewUser = { name: '', method: 'password', secret: '', confirmation: '', roleId: '' };

export interface NewPin {
  userId: string;
  /** What currently unlocks one's own device. Not needed for other people. */
  currentPin: string;
  pin: string;
  pinConfirmation: string;
}

/** The page of this reply is one level deeper than in other lists. */
export async function fetchUsers(search: string, page: number): Promise<Page<UserRow>> {
  const params = { page, per_page: 20, ...(search !== '' && { search }) };
  const { data: reply } = await api.get<unknown>(EP.USERS.LIST, { params });
  return pageOf(record<{ data: unknown }>(reply).data, mapUser);
}

export function mapUser(wire: unknown): UserRow {
  const { id, email, status, has_pos_pin, last_login_at, role, branches } = record<UserRecord>(wire);
  const { id: roleId, name: roleName } = record<RoleRecord>(role);
  return {
    id: text(id),
    name: personName(wire) ?? text(email),
    email: text(email),
    isActive: status === 'active',
    hasPosPin: bool(has_pos_pin, false),
    lastLoginAt: str(last_login_at),
    role: roleId === undefined ? null : { id: text(roleId), name: text(roleName) },
    branches: rows(branches).map((branch) => ({
      id: text(branch.id),
      name: text(branch.name),
    })),
  };
}

export function userDraft({ id, name, role, branches, isActive }: UserRow): UserDraft {
  return { id, name, roleId: role?.id ?? '', branchIds: branches.map((branch) => branch.id), isActive };
}

export async function saveUser(draft: Edited<UserDraft>): Promise<void> {
  const { id, name } = draft;
  const reply = await putChanges(EP.USERS.ONE(id), draft, userBody, {
    read: async () => (await allPages((page) => fetchUsers('', page))).map(userDraft).find((user) => user.id === id),
    resets: ['branch_ids'],
  });
  // A server may not return the name as it was saved.
  const { first_name = name.trim(), last_name, role_id } = recordOf<UserRecord>(reply);
  patchAuthUser(id, { first_name: text(first_name), last_name: text(last_name) });
  // A session keeps the permissions that it started with: an owner who steps down could still export everyone's PIN.
  const { user, endSession } = useTerminalAuth.getState();
  if (isLocalBackend() && user?.id === id && user.role?.slug !== role_id) endSession();
}

function userBody({ name, roleId, branchIds, isActive }: UserDraft) {
  return { name: name.trim(), role_id: roleId || null, branch_ids: branchIds, is_active: isActive };
}

export async function createUser({ name, method, secret, roleId }: NewUser): Promise<void> {
  await api.post(EP.USERS.INVITE, { name: name.trim(), role_id: roleId, [method]: secret });
}

export async function toggleUser({ id, active }: { id: string; active: boolean }): Promise<void> {
  await api.patch(active ? EP.USERS.REACTIVATE(id) : EP.USERS.DEACTIVATE(id));
}

/** On a device of its own, the user signs in with the PIN from then on, whatever it was before. */
export async function setPosPin({ userId, currentPin, pin, pinConfirmation }: NewPin): Promise<void> {
  const own = currentPin !== '' && { current_pin: currentPin };
  await api.patch(EP.USERS.POS_PIN(userId), { pin, pin_confirmation: pinConfirmation, ...own });
  if (isLocalBackend()) patchAuthUser(userId, { secret_method: 'pin' });
}

export async function clearPosPin(userId: string): Promise<void> {
  await api.delete(EP.USERS.POS_PIN(userId));
}
