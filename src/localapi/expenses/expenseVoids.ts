import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { saveRow } from '@/devicedb/rows';
import { assertCan, type Actor } from '@/localapi/core/guards';
import { trimmed } from '@/localapi/core/params';
import { fail, invalid } from '@/localapi/core/replies';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { UserError } from '@/localapi/core/UserError';

import { findExpense, getExpense, type ExpenseRow } from './expenses';
import { momentForShift } from './momentForShift';

/** The expense still counts until its void is approved. */
export async function requestExpenseVoidTx(
  tx: AppDbTx,
  id: string | undefined,
  reason: string | null,
  user: SessionUser,
): Promise<void> {
  const expense = await findExpense(tx, id);
  if (expense.status === 'voided') fail(422, 'This expense is already voided.');
  if (expense.void_status === 'pending') fail(422, 'A void request is already pending.');
  if (reason === null) invalid('reason', 'Give a reason for the void.');
  const now = new Date().toISOString();
  await saveRow(tx, 'expenses', expense.id, {
    void_status: 'pending',
    void_reason: reason,
    void_requested_by: user.id,
    void_requested_at: now,
    updated_at: now,
  });
}

export async function approveExpenseVoidTx(tx: AppDbTx, id: string | undefined, manager: SessionUser): Promise<void> {
  const { id: expenseId, void_reason: reason } = await findPendingVoid(tx, id);
  await voidExpenseTx(tx, expenseId, manager, reason ?? 'Void approved');
  await saveRow(tx, 'expenses', expenseId, decision('approved', manager));
}

/** For callers in the code, without anyone having asked for it. */
export async function voidExpense(db: AppDb, id: string, actor: Actor, reason: string): Promise<void> {
  assertCan(actor, 'expenses.void.approve', 'Voiding an expense needs a manager.');
  const given = trimmed(reason);
  if (given === null) throw new UserError('Give a reason for the void.');
  await db.transaction((tx) => voidExpenseTx(tx, id, actor, given));
}

async function voidExpenseTx(tx: AppDbTx, id: string, { id: userId }: Actor, reason: string): Promise<void> {
  const expense = await getExpense(tx, id);
  if (!expense) throw new UserError('Expense not found.');
  if (expense.status === 'voided') throw new UserError('Already voided.');
  const [user] = await tx.all<{ name: string }>('SELECT name FROM users WHERE id = ?', [userId]);
  const line = `Voided by ${user?.name ?? userId}: ${reason}`;
  await saveRow(tx, 'expenses', id, {
    status: 'voided',
    notes: expense.notes ? `${expense.notes}\n${line}` : line,
    updated_at: await momentForShift(tx, expense.pos_session_id),
  });
}

export async function rejectExpenseVoidTx(tx: AppDbTx, id: string | undefined, manager: SessionUser): Promise<void> {
  const { id: expenseId } = await findPendingVoid(tx, id);
  await saveRow(tx, 'expenses', expenseId, {
    ...decision('rejected', manager),
    updated_at: new Date().toISOString(),
  });
}

async function findPendingVoid(tx: AppDbTx, id: string | undefined): Promise<ExpenseRow> {
  const expense = await findExpense(tx, id);
  const isPending = expense.void_status === 'pending' && expense.status !== 'voided';
  return isPending ? expense : fail(422, 'There is no pending void request for this expense.');
}

function decision(outcome: 'approved' | 'rejected', manager: SessionUser) {
  return { void_status: outcome, void_decided_by: manager.id, void_decided_at: new Date().toISOString() };
}
