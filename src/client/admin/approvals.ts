import { api } from '@/client/http/api';
import { recordOf } from '@/client/http/recordOf';
import { moduleEnabled, userHasPermission } from '@/client/session/access';
import { isLocalBackend } from '@/rules/activeMode';
import type { AuthUser } from '@/rules/AuthUser';
import { num } from '@/rules/wire';

/** What waits for a manager's decision, with the module switch and the permission that each kind needs. */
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

export type ApprovalType = (typeof APPROVAL_TYPES)[number];

/** In local mode the backend tells for each request whether the viewer may decide it. */
export function approvalTypesFor(user: AuthUser | null): ApprovalType[] {
  return APPROVAL_TYPES.filter(
    ({ module, permission }) =>
      moduleEnabled(user, module) && (isLocalBackend() || userHasPermission(user, permission)),
  );
}

export function canSeeApprovals(user: AuthUser | null): boolean {
  return !!user && (isLocalBackend() || userHasPermission(user, 'approvals.view')) && approvalTypesFor(user).length > 0;
}

/** Purchase orders are decided elsewhere. */
export async function fetchApprovalCount(): Promise<number> {
  const { data } = await api.get<unknown>('/approvals/counts');
  const counts = recordOf(data);
  return num(counts.total) - num(counts.purchase_orders);
}
