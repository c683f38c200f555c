import { inTransaction } from '@/devicedb/inTransaction';
import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow, saveRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { bool, firstParam, str } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import { invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { Stored } from '@/localapi/core/withFlags';
import type { ExpenseCategoryRecord } from '@/rules/records/ExpenseRecord';
import type { JsonObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';

type CategoryRow = Stored<ExpenseCategoryRecord>;

export function registerExpenseCategories(router: Router): void {
  router.get('/expense-categories', listCategories);
  router.post('/expense-categories', createCategory);
  router.put('/expense-categories/:id', updateCategory);
  router.delete('/expense-categories/:id', deleteCategory);
}

async function listCategories(context: RouteContext) {
  requirePermission(context, 'expenses.read');
  const { db, query } = context;
  const where = bool(firstParam(query.is_active)) ? 'WHERE is_active = 1' : '';
  const page = await readPage<CategoryRow>(db, query, {
    total: await countRows(db, `expense_categories ${where}`),
    sql: `SELECT * FROM expense_categories ${where} ORDER BY name COLLATE NOCASE, rowid LIMIT ? OFFSET ?`,
    perPage: 100,
  });
  return { ...page, data: page.data.map(categoryRecord) };
}

async function createCategory(context: RouteContext) {
  requirePermission(context, 'expenses.create');
  const record = await inTransaction(context.db, async (tx) => {
    const id = newId();
    const category = { id, color: null, is_active: 1, ...(await readCategory(tx, context.body, id)) };
    await insertRow(tx, 'expense_categories', category);
    return categoryRecord(category);
  });
  return ok(record, 201);
}

async function updateCategory(context: RouteContext) {
  requirePermission(context, 'expenses.update');
  const { body, db, params } = context;
  const id = params.id ?? '';
  return inTransaction(db, async (tx) => {
    const changes = await readCategory(tx, body, id);
    const [stored] = await tx.all<CategoryRow>('SELECT * FROM expense_categories WHERE id = ?', [id]);
    if (!stored) return notFound('Category');
    await saveRow(tx, 'expense_categories', id, changes);
    return categoryRecord({ ...stored, ...changes });
  });
}

/** Its expenses keep it. */
async function deleteCategory(context: RouteContext) {
  requirePermission(context, 'expenses.delete');
  await saveRow(context.db, 'expense_categories', context.params.id ?? '', { is_active: 0 });
  return { message: 'Category deleted.' };
}

/** A colour can be changed but not removed. */
async function readCategory(tx: AppDbTx, body: JsonObject, id: string) {
  const name = str(body.name) ?? invalid('name', 'The name field is required.');
  const namesakes = await tx.all('SELECT 1 FROM expense_categories WHERE name = ? COLLATE NOCASE AND id <> ?', [
    name,
    id,
  ]);
  if (namesakes.length > 0) invalid('name', 'The name has already been taken.');
  const color = str(body.color);
  return {
    name,
    ...(color !== null && { color }),
    ...(body.is_active !== undefined && { is_active: bool(body.is_active) ? 1 : 0 }),
  };
}

function categoryRecord({ is_active, ...category }: CategoryRow): ExpenseCategoryRecord {
  return { ...category, is_active: is_active === 1 };
}
