import { allPages } from '@/client/http/allPages';
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { num, pageOf, record, rows, str, text } from '@/rules/wire';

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

/** What a save sends. */
export interface CategoryBody {
  name: string;
  description: string | null;
  parent_id: string | null;
  sort_order: number;
  is_active: boolean;
}

export async function fetchCategories(): Promise<CategoryModel[]> {
  return allPages(async (page) => {
    const { data } = await api.get<unknown>(EP.PRODUCTS.CATEGORIES, { params: { page, per_page: 200 } });
    return pageOf(data, mapCategory);
  });
}

export async function saveCategory(body: CategoryBody, id?: string): Promise<void> {
  if (id === undefined) await api.post(EP.PRODUCTS.CATEGORIES, body);
  else await api.put(EP.PRODUCTS.CATEGORY(id), body);
}

export async function deleteCategory(id: string): Promise<void> {
  await api.delete(EP.PRODUCTS.CATEGORY(id));
}

function mapCategory(wire: unknown): CategoryModel {
  const category = record(wire);
  return {
    id: text(category.id),
    name: text(category.name),
    description: str(category.description),
    parentId: text(category.parent_id) || null,
    parentName: str(record(category.parent).name),
    childCount: rows(category.children).length,
    sortOrder: num(category.sort_order),
    isActive: category.is_active !== false,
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
