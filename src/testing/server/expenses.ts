/*
 * Holds back expenses entered by people who may not approve them until somebody who may has
 * decided. The device router handles creation and reading first, then the rows are read again here
 * so that the reply shows the stored status. A row in server_expense_reviews is added with each
 * expense held back and later takes the reason for a rejection. An expense can be decided once,
 * from pending to recorded or rejected, and the pending ones also feed the approvals queue.
 */
import type { AppDb } from '@/devicedb/AppDb';
import { insertRow, saveRow } from '@/devicedb/rows';
import { staffCan } from '@/localapi/core/guards';
import { firstParam, slicePage, trimmed } from '@/localapi/core/params';
import { fail, invalid, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { expenseFilter, expenseRecord, expenseRowsSql, type ExpenseRow } from '@/localapi/expenses/expenses';
import { requireApprover } from '@/localapi/people/approvers';
import type { SqlValue } from '@/platform/database/driver';
import { text } from '@/rules/wire';

import { answerAsDevice, recordFromDevice } from './answerAsDevice';

const MOST = 1000;

export async function makeExpenseReviews(db: AppDb): Promise<void> {
  await db.exec('CREATE TABLE server_expense_reviews (expense_id TEXT PRIMARY KEY, rejection_reason TEXT)');
}

/** Expenses of people who may not approve them only count once a supervisor agrees. */
export function registerExpenseReviews(router: Router, device: Router): void {
  router.post('/expenses', async (context) => {
    const id = text((await recordFromDevice(device, context)).id);
    const { db, user } = context;
    // The device has already stored the expense here, so its status is turned to pending
    // afterwards. A request without a user, or from somebody who may approve, keeps the status
    // that the device gave.
    if (user && !staffCan(user, 'expenses.approve')) {
      await insertRow(db, 'server_expense_reviews', { expense_id: id });
      await saveRow(db, 'expenses', id, { status: 'pending' });
    }
    return ok((await readExpenses(db, 'id = ?', [id]))[0], 201);
  });
  router.get('/expenses', async (context) => {
    // The reply is dropped, but if the device's route throws, the request ends here before any
    // expense is read.
    await answerAsDevice(device, context);
    const { db, query } = context;
    const status = firstParam(query.status) ?? '';
    // The status is kept out of the SQL filter and compared below with the finished records.
    // Filtering comes before slicing, so a page is cut from matching expenses alone.
    const { where, params } = expenseFilter({ ...query, status: '' });
    const found = await readExpenses(db, where, params);
    return slicePage(
      found.filter((expense) => status === '' || expense.status === status),
      query,
      25,
    );
  });
  router.get('/expenses/:id', async (context) => {
    await answerAsDevice(device, context);
    return (await readExpenses(context.db, 'id = ?', [context.params.id ?? '']))[0];
  });
  router.patch('/expenses/:id/approve', async (context) => {
    await review(context, 'recorded');
    return { message: 'Expense approved.' };
  });
  router.patch('/expenses/:id/reject', async (context) => {
    // Checked before the review, so that a rejection without a reason leaves the expense pending.
    const reason = trimmed(context.body.rejection_reason) ?? invalid('rejection_reason', 'Give a reason.');
    const id = await review(context, 'rejected');
    await context.db.run('UPDATE server_expense_reviews SET rejection_reason = ? WHERE expense_id = ?', [reason, id]);
    return { message: 'Expense rejected.' };
  });
}

async function review(context: RouteContext, status: 'recorded' | 'rejected'): Promise<string> {
  await requireApprover(context, 'expenses.approve');
  const id = context.params.id ?? '';
  // The condition on the status is what makes a decision final: a second approval or rejection
  // finds no row. An unknown id finds none either and gets the same reply.
  const [waiting] = await readExpenses(context.db, "id = ? AND status = 'pending'", [id]);
  if (!waiting) fail(422, 'Already decided.');
  await saveRow(context.db, 'expenses', id, { status });
  return id;
}

async function readExpenses(db: AppDb, where: string, params: readonly SqlValue[] = []) {
  // The where clause's own parameters come first, then MOST and 0 fill the last two placeholders.
  const found = await db.all<ExpenseRow>(expenseRowsSql(where), [...params, MOST, 0]);
  const reviews = await db.all<{ expense_id: string; rejection_reason: string | null }>(
    'SELECT expense_id, rejection_reason FROM server_expense_reviews',
  );
  return found.map((row) => {
    const stored: string = row.status;
    const expense = expenseRecord(row);
    // Other statuses go out as expenseRecord made them. For these two, the stored status replaces
    // the record's and the approval time is emptied. The reason is null while the expense is
    // pending.
    if (stored !== 'pending' && stored !== 'rejected') return expense;
    const reason = reviews.find(({ expense_id: id }) => id === row.id)?.rejection_reason ?? null;
    return Object.assign(expense, { status: stored, approved_at: null, rejection_reason: reason });
  });
}

/** In the form of the approvals queue. */
export async function waitingExpenses(db: AppDb) {
  const waiting = await readExpenses(db, "status = 'pending'");
  // Missing parts of a name are dropped before joining, so a first name alone gets no trailing
  // space, and an expense without a creator gets an empty name. The two URLs lead to the PATCH
  // routes above.
  return waiting.map(({ id, expense_no, description, notes, total_amount: amount, created_by: by, created_at }) => ({
    type: 'expense',
    type_label: 'Expense',
    id,
    reference_no: expense_no,
    description,
    detail: notes,
    amount,
    requested_by: [by?.first_name, by?.last_name].filter(Boolean).join(' '),
    requested_at: created_at,
    status: 'pending',
    permission: 'expenses.approve' as const,
    approve_url: `/expenses/${id}/approve`,
    reject_url: `/expenses/${id}/reject`,
  }));
}
