import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow, saveRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { bool, firstParam, str } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import { readSortOrder } from '@/localapi/core/readSortOrder';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { JsonObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';
import { PAYMENT_METHOD_TYPES, type PaymentMethodType } from '@/rules/paymentMethodTypes';

interface PaymentMethodRow {
  id: string;
  name: string;
  type: PaymentMethodType;
  sort_order: number;
  is_active: number;
}

export function registerPaymentMethods(router: Router): void {
  router.get('/payment-methods', listPaymentMethods);
  router.post('/payment-methods', createPaymentMethod);
  router.put('/payment-methods/:id', updatePaymentMethod);
  router.delete('/payment-methods/:id', deactivatePaymentMethod);
}

async function listPaymentMethods({ db, query }: RouteContext) {
  const where = bool(firstParam(query.is_active)) ? 'WHERE is_active = 1' : '';
  const page = await readPage<PaymentMethodRow>(db, query, {
    total: await countRows(db, `payment_methods ${where}`),
    sql: `SELECT id, name, type, sort_order, is_active FROM payment_methods ${where}
      ORDER BY sort_order, name LIMIT ? OFFSET ?`,
    perPage: 100,
  });
  return { ...page, data: page.data.map(paymentMethodRecord) };
}

async function createPaymentMethod(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const method = { id: newId(), ...readPaymentMethod(context.body) };
  await context.db.transaction(async (tx) => {
    await refuseTakenName(tx, method);
    await insertRow(tx, 'payment_methods', method);
  });
  return ok(paymentMethodRecord(method), 201);
}

async function updatePaymentMethod(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const { body, db, params } = context;
  const id = params.id ?? '';
  const method = readPaymentMethod(body);
  await db.transaction(async (tx) => {
    await refuseTakenName(tx, { id, ...method });
    const known = await tx.all('SELECT 1 FROM payment_methods WHERE id = ?', [id]);
    if (known.length === 0) notFound('Payment method');
    await saveRow(tx, 'payment_methods', id, method);
  });
  return paymentMethodRecord({ id, ...method });
}

/** The row stays, so that past sales and payments keep their method. */
async function deactivatePaymentMethod(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const { db, params } = context;
  const id = params.id ?? '';
  await db.transaction(async (tx) => {
    const [method] = await tx.all<{ is_system: number }>('SELECT is_system FROM payment_methods WHERE id = ?', [id]);
    if (!method) notFound('Payment method');
    if (method.is_system === 1) fail(422, 'System payment methods cannot be deleted. Deactivate it instead.');
    await saveRow(tx, 'payment_methods', id, { is_active: 0 });
  });
  return { message: 'Payment method deactivated.' };
}

function readPaymentMethod(body: JsonObject): Omit<PaymentMethodRow, 'id'> {
  const name = str(body.name) ?? invalid('name', 'The name field is required.');
  const asked = str(body.type) ?? 'other';
  const type =
    PAYMENT_METHOD_TYPES.find((known) => known === asked) ?? invalid('type', 'The selected type is invalid.');
  const isActive = body.is_active === undefined || bool(body.is_active);
  return { name, type, sort_order: readSortOrder(body.sort_order), is_active: isActive ? 1 : 0 };
}

async function refuseTakenName(tx: AppDbTx, { id, name }: PaymentMethodRow): Promise<void> {
  const others = await tx.all('SELECT id FROM payment_methods WHERE name = ? COLLATE NOCASE AND id <> ?', [name, id]);
  if (others.length > 0) invalid('name', 'The name has already been taken.');
}

function paymentMethodRecord({ id, name, type, sort_order, is_active }: PaymentMethodRow) {
  return { id, name, type, sort_order, is_active: is_active === 1 };
}
