import type { AppDbTx } from '@/devicedb/AppDb';
import { saveRow } from '@/devicedb/rows';
import { fail, invalid } from '@/localapi/core/replies';
import type { SessionUser } from '@/localapi/core/SessionUser';

import { findExpense, type ExpenseRow } from './expenses';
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
  const expense = await findPendingVoid(tx, id);
  const line = `Voided by ${manager.name}: ${expense.void_reason ?? 'Void approved'}`;
  await saveRow(tx, 'expenses', expense.id, {
    status: 'voided',
    notes: expense.notes ? `${expense.notes}\n${line}` : line,
    ...decision('approved', manager),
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
