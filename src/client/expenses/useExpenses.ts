import { useQuery } from '@tanstack/react-query';

import { EXPENSE_CHANGES, EXPK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { useAddition } from '@/client/cache/useWrite';
import { fmt } from '@/rules/fmt';

import { fetchExpenseCategories } from './expenseCategories';
import { createExpense, fetchExpense, fetchExpenses, type ExpenseFilters, type ExpenseInput } from './expenses';

export function useExpenses(filters: ExpenseFilters) {
  return useListQuery({ queryKey: EXPK.list(filters), queryFn: () => fetchExpenses(filters), staleTime: 15_000 });
}

export function useExpense(id: string | null) {
  return useQuery({
    queryKey: EXPK.one(id ?? 'none'),
    queryFn: () => fetchExpense(id ?? ''),
    enabled: id !== null,
    staleTime: 15_000,
  });
}

export function useExpenseCategories() {
  return useQuery({ queryKey: EXPK.categories, queryFn: fetchExpenseCategories, staleTime: 300_000 });
}

/** Records the expense that `read` makes of what a form holds, and of the time when it was first sent. */
export function useCreateExpense<Draft extends object>(read: (draft: Draft, at: number) => ExpenseInput) {
  return useAddition(
    'expense',
    (draft: Draft, key, _isAgain, at) => createExpense(read(draft, at), key),
    EXPENSE_CHANGES,
    ({ status, total }) =>
      status === 'pending'
        ? ['Expense submitted', `${fmt.money(total)} sent for approval.`]
        : ['Expense recorded', `${fmt.money(total)} approved.`],
    'Could not record the expense',
  );
}
