import { signedIn, staffCan } from '@/localapi/core/guards';
import { firstParam, slicePage } from '@/localapi/core/params';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { SessionUser } from '@/localapi/core/SessionUser';
import type { Permission } from '@/rules/permissions';
import type { ApprovalCounts } from '@/rules/records/ApprovalRecord';

import { pendingApprovals } from './approvals';

export function registerApprovals(router: Router): void {
  router.get('/approvals', listApprovals);
  router.get('/approvals/counts', countApprovals);
}

/** Open to everyone: each row says whether its reader may decide on it. */
async function listApprovals(context: RouteContext) {
  const user = signedIn(context);
  const type = firstParam(context.query.type);
  const queue = (await pendingApprovals(context.db)).filter((approval) => !type || approval.type === type);
  const page = slicePage(queue, context.query, 30);
  return { ...page, data: page.data.map((approval) => approvalRecord(approval, user)) };
}

async function countApprovals(context: RouteContext): Promise<ApprovalCounts> {
  signedIn(context);
  const queue = await pendingApprovals(context.db);
  const count = (type: string) => queue.filter((approval) => approval.type === type).length;
  return {
    total: queue.length,
    stock_adjustments: count('stock_adjustment'),
    disposals: count('disposal'),
    pos_voids: count('pos_void'),
    purchase_orders: 0,
    expenses: 0,
    expense_voids: count('expense_void'),
    order_returns: count('order_return'),
  };
}

export function approvalRecord<T extends { permission: Permission }>(
  { permission, ...approval }: T,
  user: SessionUser,
) {
  return { ...approval, can_review: staffCan(user, permission) };
}
