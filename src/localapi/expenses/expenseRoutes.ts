import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { assertSafe } from '@/localapi/core/assertSafe';
import { getFileStore, type StoredFile } from '@/localapi/core/fileStore';
import { fieldsFrom, filesFrom } from '@/localapi/core/forms';
import { requirePermission } from '@/localapi/core/guards';
import { keepPicture } from '@/localapi/core/keepPicture';
import { numberFrom } from '@/localapi/core/numberFrom';
import { bool, trimmed } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import { invalid, ok } from '@/localapi/core/replies';
import { requestId } from '@/localapi/core/requestId';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { requireApprover } from '@/localapi/people/approvers';
import { isValidDayKey, phDayStartUtc } from '@/rules/businessTime';
import type { JsonObject } from '@/rules/jsonObject';
import { type Centavos, cents } from '@/rules/money';

import { expenseFilter, expenseRecord, expenseRowsSql, findExpense, getExpense, type ExpenseRow } from './expenses';
import { approveExpenseVoidTx, rejectExpenseVoidTx, requestExpenseVoidTx } from './expenseVoids';
import { insertExpenseTx } from './insertExpense';

/** Room for the photos of any phone's camera. */
const PICTURES = { field: 'receipt_images', name: 'receipt picture', kilobytes: 15_360 };

export function registerExpenses(router: Router): void {
  router.get('/expenses', listExpenses);
  router.post('/expenses', createExpense);
  router.get('/expenses/:id', showExpense);
  router.post('/expenses/:id/void-request', requestVoid);
  router.patch('/expenses/:id/void-approve', approveVoid);
  router.patch('/expenses/:id/void-reject', rejectVoid);
}

async function listExpenses(context: RouteContext) {
  requirePermission(context, 'expenses.read');
  const { db, query } = context;
  const { where, params } = expenseFilter(query);
  const total = await countRows(db, `expenses WHERE ${where}`, params);
  const page = await readPage<ExpenseRow>(db, query, { total, sql: expenseRowsSql(where), params });
  return { ...page, data: page.data.map(expenseRecord) };
}

async function showExpense(context: RouteContext) {
  requirePermission(context, 'expenses.read');
  return expenseRecord(await findExpense(context.db, context.params.id));
}

/** A repeated request is answered with its expense. */
async function createExpense(context: RouteContext) {
  const user = requirePermission(context, 'expenses.create');
  const { body, db, form } = context;
  const id = await requestId(context);
  const expense = readExpense(form === null ? body : fieldsFrom(form));
  const images = await keepImages(form);
  try {
    const { record, again } = await inTransaction(db, async (tx) => {
      const earlier = await getExpense(tx, id);
      if (earlier) return { record: expenseRecord(earlier), again: true };
      await refuseUnknown(tx, expense);
      await insertExpenseTx(tx, { id, ...expense, receipt_images: JSON.stringify(images), created_by: user.id });
      return { record: expenseRecord(await findExpense(tx, id)), again: false };
    });
    if (again) await removeImages(images);
    return ok(record, 201);
  } catch (error) {
    await removeImages(images);
    throw error;
  }
}

async function requestVoid(context: RouteContext) {
  const user = requirePermission(context, 'expenses.void');
  const { body, params } = context;
  return change(context, 'Void request submitted for approval.', (tx) =>
    requestExpenseVoidTx(tx, params.id, trimmed(body.reason), user),
  );
}

async function approveVoid(context: RouteContext) {
  const manager = await requireApprover(context, 'expenses.void.approve');
  return change(context, 'Expense voided.', (tx) => approveExpenseVoidTx(tx, context.params.id, manager));
}

async function rejectVoid(context: RouteContext) {
  const manager = await requireApprover(context, 'expenses.void.approve');
  return change(context, 'Void request rejected.', (tx) => rejectExpenseVoidTx(tx, context.params.id, manager));
}

async function change({ db, params }: RouteContext, message: string, step: (tx: AppDbTx) => Promise<void>) {
  const data = await inTransaction(db, async (tx) => {
    await step(tx);
    return expenseRecord(await findExpense(tx, params.id));
  });
  return { message, data };
}

function readExpense(body: JsonObject) {
  const description = trimmed(body.description) ?? invalid('description', 'The description field is required.');
  const amount = readAmount(body, 'amount') ?? invalid('amount', 'The amount must be a number.');
  const tax = readAmount(body, 'tax_amount') ?? 0;
  assertSafe('amount', amount + tax);
  const day = trimmed(body.expense_date)?.slice(0, 10) ?? '';
  if (!isValidDayKey(day)) invalid('expense_date', 'The expense date is not a valid date.');
  const isFromTill = bool(body.deducts_from_till);
  return {
    description,
    amount,
    tax_amount: tax,
    expense_date: phDayStartUtc(day),
    category_id: trimmed(body.category_id),
    payment_method_id: trimmed(body.payment_method_id),
    vendor: trimmed(body.vendor),
    reference_no: trimmed(body.reference_no),
    notes: trimmed(body.notes),
    deducts_from_till: isFromTill ? 1 : 0,
    pos_session_id: isFromTill ? trimmed(body.pos_session_id) : null,
  };
}

/** Null when it was left out. */
function readAmount(body: JsonObject, field: 'amount' | 'tax_amount'): Centavos | null {
  const value = body[field];
  if (value === undefined || value === null || value === '') return null;
  const amount = numberFrom(value);
  if (amount === null || amount < 0) invalid(field, `The ${field.replace('_', ' ')} must be a number.`);
  assertSafe(field, cents(amount));
  return cents(amount);
}

/** Inactive categories and payment methods are accepted. */
async function refuseUnknown(
  db: AppDbTx,
  { category_id, payment_method_id }: Pick<ReturnType<typeof readExpense>, 'category_id' | 'payment_method_id'>,
): Promise<void> {
  const [known] = await db.all<{ category: number; method: number }>(
    `SELECT EXISTS (SELECT 1 FROM expense_categories WHERE id = ?) AS category,
      EXISTS (SELECT 1 FROM payment_methods WHERE id = ?) AS method`,
    [category_id, payment_method_id],
  );
  if (category_id !== null && !known?.category) invalid('category_id', 'The selected category is invalid.');
  if (payment_method_id !== null && !known?.method) {
    invalid('payment_method_id', 'The selected payment method is invalid.');
  }
}

/** All of the pictures or none. */
async function keepImages(form: FormData | null): Promise<StoredFile[]> {
  const images: StoredFile[] = [];
  try {
    for (const file of filesFrom(form, PICTURES.field)) images.push(await keepPicture('receipts', file, PICTURES));
    return images;
  } catch (error) {
    await removeImages(images);
    throw error;
  }
}

async function removeImages(images: readonly StoredFile[]): Promise<void> {
  await Promise.all(images.map(({ path }) => getFileStore().remove(path)));
}
