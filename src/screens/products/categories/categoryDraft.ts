import type { CategoryBody, CategoryModel } from '@/client/products/categories';

/** A category as its form holds it. */
export interface CategoryDraft {
  /** Without one, the category is new. */
  id?: string;
  name: string;
  description: string;
  /** Empty at the top level. */
  parentId: string;
  sortOrder: string;
  isActive: boolean;
}

export const NEW_CATEGORY: CategoryDraft = {
  name: '',
  description: '',
  parentId: '',
  sortOrder: '0',
  isActive: true,
};

export function categoryDraft({ id, name, description, parentId, sortOrder, isActive }: CategoryModel): CategoryDraft {
  return {
    id,
    name,
    description: description ?? '',
    parentId: parentId ?? '',
    sortOrder: String(sortOrder),
    isActive,
  };
}

export function categoryBody({ name, description, parentId, sortOrder, isActive }: CategoryDraft): CategoryBody {
  return {
    name: name.trim(),
    description: description.trim() || null,
    parent_id: parentId || null,
    sort_order: Number(sortOrder),
    is_active: isActive,
  };
}

/** The list shows two levels: what has sub-categories of its own can't go below another. */
export function possibleParents(id: string | undefined, categories: readonly CategoryModel[]): CategoryModel[] {
  if (categories.some(({ parentId }) => id !== undefined && parentId === id)) return [];
  return categories.filter((category) => category.parentId === null && category.id !== id);
}
