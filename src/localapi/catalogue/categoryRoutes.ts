import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow, saveRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { isNameTaken } from '@/localapi/core/namesakes';
import { bool, slicePage, trimmed } from '@/localapi/core/params';
import { readSortOrder } from '@/localapi/core/readSortOrder';
import { invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { isMade, requestId } from '@/localapi/core/requestId';
import type { JsonObject } from '@/rules/jsonObject';
import type { CategoryRecord } from '@/rules/records/CatalogueRecords';

import { deleteCategoryTx, listCategoryRows, newCategory, type CategoryRow } from './categories';

export function registerCategories(router: Router): void {
  router.get('/products/categories', listCategories);
  router.post('/products/categories', createCategory);
  router.get('/products/categories/:id', showCategory);
  router.put('/products/categories/:id', updateCategory);
  router.delete('/products/categories/:id', deleteCategory);
}

async function listCategories(context: RouteContext) {
  requirePermission(context, 'categories.read');
  return slicePage(categoryRecords(await listCategoryRows(context.db)), context.query, 100);
}

async function createCategory(context: RouteContext) {
  requirePermission(context, 'categories.create');
  const id = await requestId(context);
  const record = await inTransaction(context.db, async (tx) => {
    if (await isMade(tx, 'categories', id)) return findRecord(tx, id);
    const category = await readCategory(tx, { name: null, ...context.body }, await newCategory(tx, id));
    await insertRow(tx, 'categories', { ...category });
    return findRecord(tx, id);
  });
  return ok(record, 201);
}

async function showCategory(context: RouteContext) {
  requirePermission(context, 'categories.read');
  return findRecord(context.db, context.params.id);
}

async function updateCategory(context: RouteContext) {
  requirePermission(context, 'categories.update');
  const { id } = context.params;
  return inTransaction(context.db, async (tx) => {
    const stored = (await listCategoryRows(tx)).find((row) => row.id === id) ?? notFound('Category');
    const category = await readCategory(tx, context.body, stored);
    await saveRow(tx, 'categories', stored.id, { ...category });
    if (category.name !== stored.name) await touchProducts(tx, stored.id);
    return findRecord(tx, id);
  });
}

async function deleteCategory(context: RouteContext) {
  requirePermission(context, 'categories.delete');
  await context.db.transaction(async (tx) => {
    const { id } = await findRecord(tx, context.params.id);
    await deleteCategoryTx(tx, id);
  });
  return { message: 'Category deleted.' };
}

/** The register sorts its products by the name of their category, so it has to fetch them again. */
async function touchProducts(tx: AppDbTx, categoryId: string): Promise<void> {
  await tx.run('UPDATE products SET updated_at = ? WHERE category_id = ?', [new Date().toISOString(), categoryId]);
}

/** The stored category with the changes from the request. */
async function readCategory(tx: AppDbTx, body: JsonObject, stored: CategoryRow): Promise<CategoryRow> {
  return {
    id: stored.id,
    name: 'name' in body ? await readName(tx, body.name, stored.id) : stored.name,
    parent_id: 'parent_id' in body ? await readParent(tx, body.parent_id, stored.id) : stored.parent_id,
    description: 'description' in body ? trimmed(body.description) : stored.description,
    sort_order: 'sort_order' in body ? readSortOrder(body.sort_order) : stored.sort_order,
    is_active: 'is_active' in body ? Number(bool(body.is_active)) : stored.is_active,
  };
}

async function readName(tx: AppDbTx, value: unknown, id: string): Promise<string> {
  const name = trimmed(value) ?? invalid('name', 'The name field is required.');
  if (name.length > 255) invalid('name', 'The name field must not be greater than 255 characters.');
  if (isNameTaken(await listCategoryRows(tx), name, id)) invalid('name', 'A category with this name already exists.');
  return name;
}

async function readParent(tx: AppDbTx, value: unknown, id: string): Promise<string | null> {
  const parentId = trimmed(value);
  if (parentId === null) return null;
  if (parentId === id) invalid('parent_id', 'A category cannot be its own parent.');
  const line = await tx.all<{ id: string | null }>(
    `WITH RECURSIVE line (id) AS (
      SELECT id FROM categories WHERE id = ?
      UNION SELECT parent_id FROM categories JOIN line USING (id)
    )
    SELECT id FROM line`,
    [parentId],
  );
  const isBelow = line.some((ancestor) => ancestor.id === id);
  if (line.length === 0 || isBelow) invalid('parent_id', 'The selected parent category is invalid.');
  return parentId;
}

async function findRecord(db: AppDbTx, id: string | undefined) {
  const records = categoryRecords(await listCategoryRows(db));
  return records.find((record) => record.id === id) ?? notFound('Category');
}

/** Takes the whole list, because parents and children are looked up in it. */
function categoryRecords(rows: readonly CategoryRow[]): CategoryRecord[] {
  const byId = new Map(rows.map((row) => [row.id, row]));
  const childrenOf = new Map<string | null, Pick<CategoryRow, 'id' | 'name' | 'parent_id'>[]>();
  for (const { id, name, parent_id } of rows) {
    childrenOf.set(parent_id, [...(childrenOf.get(parent_id) ?? []), { id, name, parent_id }]);
  }
  return rows.map((row) => {
    const parent = row.parent_id === null ? undefined : byId.get(row.parent_id);
    return {
      id: row.id,
      name: row.name,
      description: row.description,
      parent_id: row.parent_id,
      parent: parent ? { id: parent.id, name: parent.name } : null,
      children: childrenOf.get(row.id) ?? [],
      sort_order: row.sort_order,
      is_active: row.is_active === 1,
    };
  });
}
