import type { AppDb } from '@/devicedb/AppDb';
import { insertRow, saveRow } from '@/devicedb/rows';
import { signedIn, staffCan } from '@/localapi/core/guards';
import { firstParam, slicePage, str } from '@/localapi/core/params';
import { fail, invalid, ok, Reply } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { expenseFilter, expenseRecord, expenseRowsSql, type ExpenseRow } from '@/localapi/expenses/expenses';
import { requireApprover } from '@/localapi/people/approvers';
import type { SqlValue } from '@/platform/database/driver';
import { num, record, rows, text } from '@/rules/wire';

import { answerAsDevice } from './answerAsDevice';

const MOST = 1000;

export async function makeExpenseReviews(db: AppDb): Promise<void> {
  await db.exec('CREATE TABLE server_expense_reviews (expense_id TEXT PRIMARY KEY, rejection_reason TEXT)');
}

/** What somebody spends who may not approve it counts once a supervisor agrees. */
export function registerExpenseReviews(router: Router, device: Router): void {
  router.post('/expenses', async (context) => {
    const answer = await answerAsDevice(device, context);
    const id = text(record(answer instanceof Reply ? answer.data : answer).id);
    const { db, user } = context;
    const isKnown = (await db.all('SELECT 1 FROM server_expense_reviews WHERE expense_id = ?', [id])).length > 0;
    if (!isKnown && user && !staffCan(user, 'expenses.approve')) {
      await insertRow(db, 'server_expense_reviews', { expense_id: id });
      await saveRow(db, 'expenses', id, { status: 'pending' });
    }
    return ok((await readExpenses(db, 'id = ?', [id]))[0], 201);
  });
  router.get('/expenses', async (context) => {
    await answerAsDevice(device, context);
    const { db, query } = context;
    const status = firstParam(query.status) ?? '';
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
    const reason = str(context.body.rejection_reason) ?? invalid('rejection_reason', 'Give a reason.');
    const id = await review(context, 'rejected');
    await context.db.run('UPDATE server_expense_reviews SET rejection_reason = ? WHERE expense_id = ?', [reason, id]);
    return { message: 'Expense rejected.' };
  });

  router.get('/approvals', async (context) => {
    const user = signedIn(context);
    const { query, db } = context;
    const type = firstParam(query.type) ?? '';
    const others = record(await answerAsDevice(device, context, { query: { type, per_page: '500' } }));
    const waiting = ['', 'expense'].includes(type) ? await readExpenses(db, "status = 'pending'") : [];
    const canReview = staffCan(user, 'expenses.approve');
    return slicePage([...rows(others.data), ...waiting.map((row) => approvalRow(row, canReview))], query, 30);
  });
  router.get('/approvals/counts', async (context) => {
    const counts = record(await answerAsDevice(device, context));
    const { length } = await readExpenses(context.db, "status = 'pending'");
    return { ...counts, total: num(counts.total) + length, expenses: length };
  });
}

async function review(context: RouteContext, status: 'recorded' | 'rejected'): Promise<string> {
  await requireApprover(context, 'expenses.approve');
  const id = context.params.id ?? '';
  const [waiting] = await readExpenses(context.db, "id = ? AND status = 'pending'", [id]);
  if (!waiting) fail(422, 'Already decided.');
  await saveRow(context.db, 'expenses', id, { status });
  return id;
}

async function readExpenses(db: AppDb, where: string, params: readonly SqlValue[] = []) {
  const found = await db.all<ExpenseRow>(expenseRowsSql(where), [...params, MOST, 0]);
  const reviews = await db.all<{ expense_id: string; rejection_reason: string | null }>(
    'SELECT expense_id, rejection_reason FROM server_expense_reviews',
  );
  return found.map((row) => {
    const stored: string = row.status;
    const expense = expenseRecord(row);
    if (stored !== 'pending' && stored !== 'rejected') return expense;
    const reason = reviews.find(({ expense_id: id }) => id === row.id)?.rejection_reason ?? null;
    return Object.assign(expense, { status: stored, approved_at: null, rejection_reason: reason });
  });
}

function approvalRow(expense: Awaited<ReturnType<typeof readExpenses>>[number], canReview: boolean) {
  const { id, expense_no, description, total_amount: amount, created_by: by, created_at } = expense;
  return {
    type: 'expense',
    type_label: 'Expense',
    id,
    reference_no: expense_no,
    description,
    detail: expense.notes,
    amount,
    requested_by: [by?.first_name, by?.last_name].filter(Boolean).join(' '),
    requested_at: created_at,
    status: 'pending',
    can_review: canReview,
    approve_url: `/expenses/${id}/approve`,
    reject_url: `/expenses/${id}/reject`,
  };
}
