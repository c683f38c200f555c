import type { Expense } from '@/client/expenses/expenses';
import { useExpense } from '@/client/expenses/useExpenses';
import type { DrawerModel } from '@/kit/drawer/DrawerModel';
import { TransactionDetailDrawer } from '@/kit/drawer/TransactionDetailDrawer';
import { useShellLayout } from '@/kit/shellLayout';

import { expenseDetail } from './expenseDetail';

interface ExpenseDetailSheetProps {
  /** The drawer is open while there is one. */
  id: string | null;
  /** What its list knows of it. */
  known?: Expense;
  onClose: () => void;
}

/** All that is known of an expense. */
export function ExpenseDetailSheet({ id, known, onClose }: ExpenseDetailSheetProps) {
  const { tablet } = useShellLayout();
  const { data: expense = known, error } = useExpense(id);
  const model = id === null ? null : expense ? expenseDetail(expense) : unread(error);
  return <TransactionDetailDrawer model={model} tablet={tablet} onClose={onClose} />;
}

function unread(error: Error | null): DrawerModel {
  const failure = error ? { error } : { loading: true };
  return { title: 'Expense', badges: [], items: [], totals: [], ...failure };
}
