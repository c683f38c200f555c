import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import type { ExpenseCategoryRecord } from '@/rules/records/ExpenseRecord';
import { listOf, text } from '@/rules/wire';

export interface ExpenseCategory {
  id: string;
  name: string;
}

/** Those that an expense can have. */
export async function fetchExpenseCategories(): Promise<ExpenseCategory[]> {
  const { data } = await api.get<unknown>(EP.EXPENSES.CATEGORIES, { params: { is_active: 1, per_page: 100 } });
  return listOf<ExpenseCategoryRecord>(data)
    .filter((category) => category.is_active !== false)
    .map(({ id, name }) => ({ id: text(id), name: text(name) }));
}
