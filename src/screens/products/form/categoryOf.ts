import type { CategoryModel } from '@/client/products/categories';
import type { ProductDraft } from '@/client/products/products';

/** The name of the chosen category. Who may not list them still sees the one that the product brings along. */
export function categoryOf(
  { categoryId, ownCategory }: ProductDraft,
  categories: readonly CategoryModel[] = [],
): string | undefined {
  const listed = categories.find(({ id }) => id === categoryId);
  return listed?.name ?? (ownCategory?.id === categoryId ? ownCategory.name : undefined);
}
