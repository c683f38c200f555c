import Layers from 'lucide-react-native/icons/layers';

import { useCategories } from '@/client/products/useCategories';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import type { ListTools } from '@/kit/listing/useListTools';
import type { ListState } from '@/kit/listing/useListState';
import { PickSheet } from '@/kit/picker/PickSheet';

interface CategoryFilter {
  /** An empty text for all categories. */
  categoryId: string;
}

/** Filters a list of products by category, for who may list those. */
export function useCategoryPicker(list: ListState<CategoryFilter>): ListTools<CategoryFilter>['picker'] {
  const mayRead = useTerminalAuth(({ user }) => userHasPermission(user, 'categories.read'));
  const { data: categories = [], isLoading, error } = useCategories();
  const { categoryId } = list.filters;
  const category = categories.find(({ id }) => id === categoryId)?.name ?? 'Category';
  if (!mayRead) return undefined;
  return {
    of: 'categoryId',
    icon: Layers,
    name: 'Category',
    all: 'All categories',
    chosen: categoryId && category,
    renderSheet: (sheet) => (
      <PickSheet
        {...sheet}
        title="Category"
        allowNone="All categories"
        loading={isLoading}
        error={error}
        items={categories.map(({ id, name }) => ({ id, label: name }))}
        value={categoryId}
        onPick={(id) => list.choose({ categoryId: id })}
      />
    ),
  };
}
