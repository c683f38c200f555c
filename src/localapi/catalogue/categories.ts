import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import { UserError } from '@/localapi/core/UserError';
import type { Stored } from '@/localapi/core/withFlags';
import { newId } from '@/rules/newId';
import type { CategoryRecord } from '@/rules/records/CatalogueRecords';

export type CategoryRow = Stored<Omit<CategoryRecord, 'parent' | 'children'>>;

export async function listCategoryRows(db: AppDbTx): Promise<CategoryRow[]> {
  return db.all(
    `SELECT id, name, description, parent_id, sort_order, is_active
    FROM categories
    ORDER BY sort_order, name COLLATE NOCASE`,
  );
}

/** An active category without a name yet, last in order. */
export async function newCategory(db: AppDbTx, id = newId()): Promise<CategoryRow> {
  const [last] = await db.all<{ sort_order: number }>('SELECT max(sort_order) AS sort_order FROM categories');
  return {
    id,
    name: '',
    description: null,
    parent_id: null,
    sort_order: (last?.sort_order ?? 0) + 1,
    is_active: 1,
  };
}

/** For a name that the caller knows to be free. */
export async function createCategoryTx(tx: AppDbTx, name: string): Promise<string> {
  const category = { ...(await newCategory(tx)), name: name.trim() };
  await insertRow(tx, 'categories', category);
  return category.id;
}

export async function deleteCategoryTx(tx: AppDbTx, id: string): Promise<void> {
  const products = await tx.all('SELECT 1 FROM products WHERE category_id = ? AND deleted_at IS NULL LIMIT 1', [id]);
  if (products.length > 0) throw new UserError('Cannot delete a category that has products assigned to it.');
  const children = await tx.all('SELECT 1 FROM categories WHERE parent_id = ? LIMIT 1', [id]);
  if (children.length > 0) {
    throw new UserError('Cannot delete a category that has sub-categories. Remove or reassign them first.');
  }
  await tx.run('UPDATE products SET category_id = NULL WHERE category_id = ?', [id]);
  await tx.run('DELETE FROM categories WHERE id = ?', [id]);
}
