/*
 * Merges two queues kept on the server side with the approvals a device answers, and serves them
 * as one list and one set of counts. Both routes ask the device first and then read expenses and
 * void requests through the same helper, so the list and the counts draw on the same two sources.
 * Filtering, sorting and paging of the merged list happen here.
 */
import { signedIn } from '@/localapi/core/guards';
import { firstParam, slicePage } from '@/localapi/core/params';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { approvalRecord } from '@/localapi/reports/approvalRoutes';
import type { ApprovalRecord } from '@/rules/records/ApprovalRecord';
import { num, rows, text } from '@/rules/wire';

import { recordFromDevice } from './answerAsDevice';
import { waitingExpenses } from './expenses';
import { waitingVoids } from './voidRequests';

/** Adds to what waits on a device, oldest first: expenses, and requests to void invoices. */
export function registerApprovals(router: Router, device: Router): void {
  router.get('/approvals', async (context) => {
    const user = signedIn(context);
    const { query } = context;
    const type = firstParam(query.type) ?? '';
    // The device gets only the type and a page size of 500, since the caller's own page can be cut
    // only after both sides are merged and sorted.
    const { data } = await recordFromDevice(device, context, { query: { type, per_page: '500' } });
    const queue = (await waitingOnServer(context)).flat().filter((request) => type === '' || request.type === type);
    const all = [...rows<ApprovalRecord>(data), ...queue.map((request) => approvalRecord(request, user))];
    all.sort((a, b) => text(a.requested_at).localeCompare(text(b.requested_at)));
    return slicePage(all, query, 30);
  });
  router.get('/approvals/counts', async (context) => {
    const counts = await recordFromDevice(device, context);
    const [expenses, voids] = await waitingOnServer(context);
    const total = num(counts.total) + expenses.length + voids.length;
    return { ...counts, total, expenses: expenses.length, invoice_voids: voids.length };
  });
}

function waitingOnServer({ db }: RouteContext) {
  return Promise.all([waitingExpenses(db), waitingVoids(db)]);
}
