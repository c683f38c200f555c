import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import { nextRefTx } from '@/localapi/core/sequences';
import { phDayKey, phDayStartUtc } from '@/rules/businessTime';
import { newId } from '@/rules/newId';

import type { ExpenseRow } from './expenses';
import { momentForShift } from './momentForShift';

/** The defaults of a new expense. */
const PLAIN_EXPENSE = {
  tax_amount: 0,
  category_id: null,
  payment_method_id: null,
  vendor: null,
  reference_no: null,
  notes: null,
  deducts_from_till: 0,
  pos_session_id: null,
  receipt_images: '[]',
  created_by: null,
};

type NewExpense = Pick<ExpenseRow, 'description' | 'amount'> &
  Partial<Pick<ExpenseRow, keyof typeof PLAIN_EXPENSE | 'id' | 'expense_date'>>;

/** Records an expense and returns its id. Its date is today unless another one is given. */
export async function insertExpenseTx(tx: AppDbTx, given: NewExpense): Promise<string> {
  const today = phDayStartUtc(phDayKey(Date.now()));
  const expense = { ...PLAIN_EXPENSE, id: newId(), expense_date: today, ...given };
  const now = await momentForShift(tx, expense.pos_session_id);
  await insertRow(tx, 'expenses', {
    ...expense,
    expense_no: await nextRefTx(tx, 'EXP'),
    total_amount: expense.amount + expense.tax_amount,
    created_at: now,
    updated_at: now,
  });
  return expense.id;
}
