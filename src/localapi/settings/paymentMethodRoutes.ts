import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow, saveRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { isNameTaken } from '@/localapi/core/namesakes';
import { bool, firstParam, trimmed } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import { readSortOrder } from '@/localapi/core/readSortOrder';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { isMade, requestId } from '@/localapi/core/requestId';
import type { Stored } from '@/localapi/core/withFlags';
import type { JsonObject } from '@/rules/jsonObject';
import { PAYMENT_METHOD_TYPES } from '@/rules/paymentMethodTypes';
import type { PaymentMethodRecord } from '@/rules/records/SettingsRecords';

type PaymentMethodRow = Stored<PaymentMethodRecord>;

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
    sql: `SELECT id, name, type, sort_order, is_active, is_system FROM payment_methods ${where}
      ORDER BY sort_order, name LIMIT ? OFFSET ?`,
    perPage: 100,
  });
  return { ...page, data: page.data.map(paymentMethodRecord) };
}

async function createPaymentMethod(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const method = { id: await requestId(context), is_system: 0, ...readPaymentMethod(context.body) };
  await context.db.transaction(async (tx) => {
    if (await isMade(tx, 'payment_methods', method.id)) return;
    await refuseTakenName(tx, method);
    await insertRow(tx, 'payment_methods', method);
  });
  return ok(paymentMethodRecord(method), 201);
}

async function updatePaymentMethod(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const { body, db, params } = context;
  const id = params.id ?? '';
  const changes = readPaymentMethod(body);
  return inTransaction(db, async (tx) => {
    await refuseTakenName(tx, { id, ...changes });
    const { is_system, type } = await findPaymentMethod(tx, id);
    // The drawer's count relies on the type of Cash.
    const method = { ...changes, type: is_system === 1 ? type : changes.type };
    await saveRow(tx, 'payment_methods', id, method);
    return paymentMethodRecord({ id, is_system, ...method });
  });
}

/** The row is kept, so that past sales and payments keep their method. */
async function deactivatePaymentMethod(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const { db, params } = context;
  const id = params.id ?? '';
  await db.transaction(async (tx) => {
    const { is_system } = await findPaymentMethod(tx, id);
    if (is_system === 1) fail(422, 'System payment methods cannot be deleted. Deactivate it instead.');
    await saveRow(tx, 'payment_methods', id, { is_active: 0 });
  });
  return { message: 'Payment method deactivated.' };
}

type StoredKind = Pick<PaymentMethodRow, 'type' | 'is_system'>;

async function findPaymentMethod(tx: AppDbTx, id: string): Promise<StoredKind> {
  const [method] = await tx.all<StoredKind>('SELECT type, is_system FROM payment_methods WHERE id = ?', [id]);
  return method ?? notFound('Payment method');
}

function readPaymentMethod(body: JsonObject): Omit<PaymentMethodRow, 'id' | 'is_system'> {
  const name = trimmed(body.name) ?? invalid('name', 'The name field is required.');
  const asked = trimmed(body.type) ?? 'other';
  const type =
    PAYMENT_METHOD_TYPES.find((known) => known === asked) ?? invalid('type', 'The selected type is invalid.');
  const isActive = body.is_active === undefined || bool(body.is_active);
  return { name, type, sort_order: readSortOrder(body.sort_order), is_active: isActive ? 1 : 0 };
}

async function refuseTakenName(tx: AppDbTx, { id, name }: Pick<PaymentMethodRow, 'id' | 'name'>): Promise<void> {
  const methods = await tx.all<{ id: string; name: string }>('SELECT id, name FROM payment_methods');
  if (isNameTaken(methods, name, id)) invalid('name', 'The name has already been taken.');
}

function paymentMethodRecord({
  id,
  name,
  type,
  sort_order,
  is_active,
  is_system,
}: PaymentMethodRow): PaymentMethodRecord {
  return { id, name, type, sort_order, is_active: is_active === 1, is_system: is_system === 1 };
}
