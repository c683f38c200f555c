import { PRODK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { useDecision, useAddition } from '@/client/cache/useWrite';

import { deleteCategory, fetchCategories, saveCategory } from './categories';

export function useCategories() {
  return useListQuery({ queryKey: PRODK.categories, queryFn: fetchCategories, staleTime: 60_000 });
}

export function useSaveCategory() {
  return useAddition('category', saveCategory, [PRODK.categories], (_, { id }) =>
    id === undefined ? 'Category created' : 'Category updated',
  );
}

export function useDeleteCategory() {
  return useDecision(deleteCategory, [PRODK.categories], 'Category deleted');
}
