/*
 * Lists the invitations to a shop and sends, repeats or cancels them. The state of an invitation
 * isn't read from the backend but worked out from its dates while a page is mapped. The other
 * calls return nothing, so a caller has to load the list again to see their effect.
 */
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { underKey } from '@/client/http/underKey';
import { personName } from '@/rules/personName';
import type { InvitationRecord } from '@/rules/records/PeopleRecords';
import { nameOf, pageOf, record, str, text, type Page } from '@/rules/wire';

/** Somebody who was invited by e-mail to work here. */
export interface InvitationRow {
  id: string;
  name: string;
  email: string;
  role: string | null;
  invitedBy: string | null;
  createdAt: string | null;
  expiresAt: string | null;
  state: 'pending' | 'accepted' | 'expired';
}

export interface Invitation {
  name: string;
  email: string;
  roleId: string;
  branchIds: readonly string[];
}

export const NEW_INVITATION: Invitation = { name: '', email: '', roleId: '', branchIds: [] };

export async function fetchInvitations(page: number): Promise<Page<InvitationRow>> {
  const { data } = await api.get<unknown>(EP.USERS.INVITATIONS, { params: { page, per_page: 20 } });
  // Taken once, so that all rows of a page are judged by the same moment.
  const now = Date.now();
  return pageOf(data, (wire) => mapInvitation(wire, now));
}

export async function inviteUser({ name, email, roleId, branchIds }: Invitation, key: string): Promise<void> {
  // Only the typed texts are trimmed; the ids are sent as they were chosen.
  const body = { name: name.trim(), email: email.trim(), role_id: roleId, branch_ids: branchIds };
  await api.post(EP.USERS.INVITE, body, underKey(key));
}

export async function resendInvitation(id: string): Promise<void> {
  await api.post(EP.USERS.RESEND_INVITE(id));
}

export async function cancelInvitation(id: string): Promise<void> {
  await api.delete(EP.USERS.CANCEL_INVITE(id));
}

/** Without an end date it never expires, and an accepted one is no longer needed. */
export function mapInvitation(wire: unknown, now: number): InvitationRow {
  const { id, name, email, role, invited_by, created_at, expires_at, accepted_at } = record<InvitationRecord>(wire);
  const expiresAt = str(expires_at);
  // An invitation that ends exactly at `now` is still pending. A date that can't be parsed gives
  // NaN, for which the comparison is false, so it doesn't expire either.
  const isExpired = expiresAt !== null && Date.parse(expiresAt) < now;
  // Acceptance is tested before expiry: accepted on 28 February and ended on 1 March, it stays
  // accepted on 2 March.
  return {
    id: text(id),
    name: text(name),
    email: text(email),
    role: nameOf(role),
    invitedBy: personName(invited_by),
    createdAt: str(created_at),
    expiresAt,
    state: str(accepted_at) ? 'accepted' : isExpired ? 'expired' : 'pending',
  };
}
