import { useQuery } from '@tanstack/react-query';

import { EXPK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';

import { fetchExpense, fetchExpenses, type ExpenseFilters } from './expenses';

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
