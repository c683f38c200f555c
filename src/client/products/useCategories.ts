import { useQuery } from '@tanstack/react-query';

import { PRODK } from '@/client/cache/queryKeys';
import { useWrite } from '@/client/cache/useWrite';

import { deleteCategory, fetchCategories, saveCategory, type CategoryBody } from './categories';

export function useCategories() {
  return useQuery({ queryKey: PRODK.categories, queryFn: fetchCategories, staleTime: 60_000 });
}

export function useSaveCategory() {
  return useWrite(
    ({ body, id }: { body: CategoryBody; id?: string }) => saveCategory(body, id),
    [PRODK.categories],
    (_, { id }) => (id === undefined ? 'Category created' : 'Category updated'),
  );
}

export function useDeleteCategory() {
  return useWrite(deleteCategory, [PRODK.categories], 'Category deleted');
}
