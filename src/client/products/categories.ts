import { allPages } from '@/client/http/allPages';
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { saverOf } from '@/client/http/putChanges';
import type { CategoryRecord } from '@/rules/records/CatalogueRecords';
import { nameOf, num, pageOf, record, rows, str, text, withBlanks } from '@/rules/wire';

export interface CategoryModel {
  id: string;
  name: string;
  description: string | null;
  parentId: string | null;
  parentName: string | null;
  childCount: number;
  sortOrder: number;
  isActive: boolean;
}

/** A category as its form holds it. */
export interface CategoryDraft {
  /** Undefined for a new category. */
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

export async function fetchCategories(): Promise<CategoryModel[]> {
  return allPages(async (page) => {
    const { data } = await api.get<unknown>(EP.PRODUCTS.CATEGORIES, { params: { page, per_page: 200 } });
    return pageOf(data, mapCategory);
  });
}

export const saveCategory = saverOf(EP.PRODUCTS.CATEGORIES, EP.PRODUCTS.CATEGORY, categoryBody);

export async function deleteCategory(id: string): Promise<void> {
  await api.delete(EP.PRODUCTS.CATEGORY(id));
}

function mapCategory(wire: unknown): CategoryModel {
  const category = record<CategoryRecord>(wire);
  return {
    id: text(category.id),
    name: text(category.name),
    description: str(category.description),
    parentId: text(category.parent_id) || null,
    parentName: nameOf(category.parent),
    childCount: rows(category.children).length,
    sortOrder: num(category.sort_order),
    isActive: category.is_active !== false,
  };
}

export function categoryDraft(category: CategoryModel): CategoryDraft {
  return { ...withBlanks(category), sortOrder: String(category.sortOrder) };
}

/** An emptied field is cleared. */
export function categoryBody({ name, description, parentId, sortOrder, isActive }: CategoryDraft) {
  return {
    name: name.trim(),
    description: description.trim() || null,
    parent_id: parentId || null,
    sort_order: Number(sortOrder),
    is_active: isActive,
  };
}

export interface CategoryRow extends CategoryModel {
  depth: 0 | 1;
}

/** Top-level categories, each followed by its own. What lies deeper or in a circle comes last, in plain sight. */
export function categoryTree(categories: readonly CategoryModel[]): CategoryRow[] {
  const sorted = [...categories].sort((a, b) => a.sortOrder - b.sortOrder || a.name.localeCompare(b.name));
  const left = new Map(sorted.map((category) => [category.id, category]));
  const tops = sorted.filter(({ parentId }) => parentId === null || !left.has(parentId));
  const tree: CategoryRow[] = [];
  const place = (category: CategoryModel, depth: 0 | 1) => {
    tree.push({ ...category, depth });
    left.delete(category.id);
  };
  for (const top of tops) {
    place(top, 0);
    for (const category of sorted) if (category.parentId === top.id) place(category, 1);
  }
  for (const category of left.values()) place(category, 0);
  return tree;
}

/** Only two levels show: what has sub-categories of its own can't go below another. */
export function possibleParents(id: string | undefined, categories: readonly CategoryModel[]): CategoryModel[] {
  if (categories.some(({ parentId }) => id !== undefined && parentId === id)) return [];
  return categories.filter((category) => category.parentId === null && category.id !== id);
}
