/*
 * Fetches the requests that wait for a decision, decides who sees which kinds, and sends the
 * decision back. A raw row becomes an `Approval` that carries its own two addresses; a decision
 * picks one of them and shapes the note into the field that its kind expects. Online, the module
 * switch and the user's permissions decide what is shown; in local mode the permission checks are
 * skipped. Purchase orders are left out of both the list and the count.
 */
import { api } from '@/client/http/api';
import { recordOf } from '@/client/http/recordOf';
import { moduleEnabled, userHasPermission } from '@/client/session/access';
import { isLocalBackend } from '@/rules/activeMode';
import type { Pesos } from '@/rules/money';
import type { ApprovalCounts, ApprovalRecord } from '@/rules/records/ApprovalRecord';
import type { AuthUser } from '@/rules/records/AuthUser';
import { num, pageOf, record, str, text } from '@/rules/wire';

/** Everything that waits for a manager's decision, with the module switch and the permission of each kind. */
export const APPROVAL_TYPES = [
  {
    key: 'stock_adjustment',
    label: 'Stock adjustment',
    module: 'inventory',
    permission: 'inventory.approve_adjustment',
  },
  { key: 'disposal', label: 'Batch disposal', module: 'inventory', permission: 'inventory.approve_disposal' },
  { key: 'pos_void', label: 'POS void', module: 'pos', permission: 'pos.transactions.void.approve' },
  { key: 'expense', label: 'Expense', module: 'expenses', permission: 'expenses.approve' },
  { key: 'expense_void', label: 'Expense void', module: 'expenses', permission: 'expenses.void.approve' },
  { key: 'invoice_void', label: 'Invoice void', module: 'invoices', permission: 'invoices.void.approve' },
  { key: 'order_return', label: 'Order return', module: 'orders', permission: 'orders.return.approve' },
] as const;

/**
 * Derived from the table, so a new entry there widens this type by itself.
 */
export type ApprovalType = (typeof APPROVAL_TYPES)[number];

/** A request that waits for a decision. */
export interface Approval {
  type: string;
  typeLabel: string;
  id: string;
  referenceNo: string | null;
  description: string | null;
  detail: string | null;
  /**
   * Null means that the request has no amount, which is not the same as an amount of zero.
   */
  amount: Pesos | null;
  requestedBy: string | null;
  requestedAt: string | null;
  status: string;
  /**
   * Null where no address came with the request; `reviewApproval` then refuses that decision.
   */
  approveUrl: string | null;
  rejectUrl: string | null;
  /** Otherwise somebody who may decide has to enter a PIN. */
  canReview: boolean;
}

/** In local mode the backend says for each request whether the viewer may decide on it. */
export function approvalTypesFor(user: AuthUser | null): ApprovalType[] {
  // The module has to be on in either mode; only the permission is waived in local mode.
  return APPROVAL_TYPES.filter(
    ({ module, permission }) =>
      moduleEnabled(user, module) && (isLocalBackend() || userHasPermission(user, permission)),
  );
}

export function canSeeApprovals(user: AuthUser | null): boolean {
  // The view permission alone isn't enough: with no kind left to decide on, the inbox stays
  // hidden.
  return !!user && (isLocalBackend() || userHasPermission(user, 'approvals.view')) && approvalTypesFor(user).length > 0;
}

export async function fetchApprovals(filters: {
  type?: string;
  page?: number;
}): Promise<{ items: Approval[]; lastPage: number }> {
  const params = { status: 'pending', per_page: 30, ...filters };
  const { rows, lastPage } = pageOf((await api.get<unknown>('/approvals', { params })).data, mapApproval);
  // Rows are dropped after the page was cut, so a page can hold fewer than 30 rows, or none, while
  // later pages still have some. `lastPage` is passed on as the backend counted it.
  return { items: rows.filter(({ type }) => type !== 'purchase_order'), lastPage };
}

/**
 * An unknown kind still gets a label: the row's own, then the one in the table, then the bare
 * type. `canReview` is true unless the row says exactly false, so a row without that field counts
 * as reviewable.
 */
export function mapApproval(raw: unknown): Approval {
  const row = record<ApprovalRecord>(raw);
  const type = text(row.type);
  return {
    type,
    typeLabel: str(row.type_label) ?? APPROVAL_TYPES.find(({ key }) => key === type)?.label ?? type,
    id: text(row.id),
    referenceNo: str(row.reference_no),
    description: str(row.description),
    detail: str(row.detail),
    amount: row.amount === undefined || row.amount === null ? null : num(row.amount),
    requestedBy: str(row.requested_by),
    requestedAt: str(row.requested_at),
    status: text(row.status) || 'pending',
    approveUrl: str(row.approve_url),
    rejectUrl: str(row.reject_url),
    canReview: row.can_review !== false,
  };
}

/** The PIN of somebody who may decide instead of the signed-in person. */
export async function reviewApproval(approval: Approval, approve: boolean, note: string, pin?: string): Promise<void> {
  // Checked before anything is sent, so a request without an address fails here and not in the
  // backend.
  const path = approve ? approval.approveUrl : approval.rejectUrl;
  if (path === null) throw new Error("This request can't be reviewed here.");
  // An empty PIN sends no header, just like a missing one.
  const headers = pin ? { 'X-Approver-Pin': pin } : {};
  await api.patch(path, reviewBody(approval.type, approve, note), { headers });
}

/**
 * For a kind that isn't listed, a note written on an approval is dropped and no body is sent.
 */
const APPROVED_WITH_NOTE = new Set(['stock_adjustment', 'disposal', 'expense', 'order_return']);

/**
 * Where the note of a refusal goes. Kinds that aren't listed use `rejection_reason`.
 */
const REJECTION_FIELDS = new Map([
  ['stock_adjustment', 'review_notes'],
  ['disposal', 'decline_reason'],
  ['expense_void', 'reason'],
]);

/**
 * Refusing a disposal with an empty note gives `{ decline_reason: null }`; approving it with "
 * seen " gives `{ review_notes: 'seen' }`, and with a blank note undefined.
 */
export function reviewBody(type: string, approve: boolean, note: string): Record<string, string | null> | undefined {
  const written = note.trim() || null;
  if (!approve) return { [REJECTION_FIELDS.get(type) ?? 'rejection_reason']: written };
  return written !== null && APPROVED_WITH_NOTE.has(type) ? { review_notes: written } : undefined;
}

/** Purchase orders are decided elsewhere. */
export async function fetchApprovalCount(): Promise<number> {
  const { data } = await api.get<unknown>('/approvals/counts');
  const counts = recordOf<ApprovalCounts>(data);
  // A total of 5 with 2 purchase orders gives 3, in line with the list, which drops them too.
  return num(counts.total) - num(counts.purchase_orders);
}
