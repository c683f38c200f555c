import { inTransaction } from '@/devicedb/inTransaction';
import type { AppDbTx } from '@/devicedb/AppDb';
import { saveRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { isNameTaken } from '@/localapi/core/namesakes';
import { bool, firstParam, slicePage, trimmed } from '@/localapi/core/params';
import { invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { Stored } from '@/localapi/core/withFlags';
import type { ExpenseCategoryRecord } from '@/rules/records/ExpenseRecord';
import type { JsonObject } from '@/rules/jsonObject';

import { createExpenseCategory, listExpenseCategories } from './expenseCategories';

export function registerExpenseCategories(router: Router): void {
  router.get('/expense-categories', listCategories);
  router.post('/expense-categories', createCategory);
  router.put('/expense-categories/:id', updateCategory);
  router.delete('/expense-categories/:id', deleteCategory);
}

async function listCategories(context: RouteContext) {
  requirePermission(context, 'expenses.read');
  const { db, query } = context;
  const categories = await listExpenseCategories(db, { all: !bool(firstParam(query.is_active)) });
  const records = categories.map(({ id, name, color, isActive }) => ({ id, name, color, is_active: isActive }));
  return slicePage(records, query, 100);
}

async function createCategory(context: RouteContext) {
  requirePermission(context, 'expenses.create');
  const record = await inTransaction(context.db, async (tx) => {
    const { is_active: active = 1, ...category } = await readCategory(tx, context.body, '');
    const id = await createExpenseCategory(tx, { ...category, isActive: active === 1 });
    return findCategory(tx, id);
  });
  return ok(record, 201);
}

async function updateCategory(context: RouteContext) {
  requirePermission(context, 'expenses.update');
  const { body, db, params } = context;
  const id = params.id ?? '';
  return inTransaction(db, async (tx) => {
    const changes = await readCategory(tx, body, id);
    await findCategory(tx, id);
    await saveRow(tx, 'expense_categories', id, changes);
    return findCategory(tx, id);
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
  const name = trimmed(body.name) ?? invalid('name', 'The name field is required.');
  const isTaken = isNameTaken(await listExpenseCategories(tx, { all: true }), name, id);
  if (isTaken) invalid('name', 'The name has already been taken.');
  const color = trimmed(body.color);
  return {
    name,
    ...(color !== null && { color }),
    ...(body.is_active !== undefined && { is_active: bool(body.is_active) ? 1 : 0 }),
  };
}

async function findCategory(tx: AppDbTx, id: string): Promise<ExpenseCategoryRecord> {
  const [stored] = await tx.all<Stored<ExpenseCategoryRecord>>('SELECT * FROM expense_categories WHERE id = ?', [id]);
  return stored ? { ...stored, is_active: stored.is_active === 1 } : notFound('Category');
}
