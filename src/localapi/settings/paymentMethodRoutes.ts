import type { AppDbTx } from '@/devicedb/AppDb';
import { requirePermission } from '@/localapi/core/guards';
import { bool, firstParam, pageParams, paginate, str } from '@/localapi/core/params';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { JsonObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';
import { PAYMENT_METHOD_TYPES } from '@/rules/paymentMethodTypes';
import { num } from '@/rules/wire';

interface PaymentMethodRow {
  id: string;
  name: string;
  type: string;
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
  const { page, perPage } = pageParams(query, 100);
  const where = bool(firstParam(query.is_active)) ? 'WHERE is_active = 1' : '';
  const rows = await db.all<PaymentMethodRow>(
    `SELECT id, name, type, sort_order, is_active FROM payment_methods ${where}
    ORDER BY sort_order, name LIMIT ? OFFSET ?`,
    [perPage, (page - 1) * perPage],
  );
  const [count] = await db.all<{ total: number }>(`SELECT count(*) AS total FROM payment_methods ${where}`);
  return paginate(rows.map(paymentMethodRecord), count?.total ?? 0, page, perPage);
}

async function createPaymentMethod(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const method = readPaymentMethod(newId(), context.body);
  await context.db.transaction(async (tx) => {
    await refuseTakenName(tx, method);
    const { id, name, type, sort_order, is_active } = method;
    await tx.run('INSERT INTO payment_methods (id, name, type, sort_order, is_active) VALUES (?, ?, ?, ?, ?)', [
      id,
      name,
      type,
      sort_order,
      is_active,
    ]);
  });
  return ok(paymentMethodRecord(method), 201);
}

async function updatePaymentMethod(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const method = readPaymentMethod(context.params.id ?? '', context.body);
  await context.db.transaction(async (tx) => {
    await refuseTakenName(tx, method);
    const { id, name, type, sort_order, is_active } = method;
    const updated = await tx.all(
      'UPDATE payment_methods SET name = ?, type = ?, sort_order = ?, is_active = ? WHERE id = ? RETURNING id',
      [name, type, sort_order, is_active, id],
    );
    if (updated.length === 0) notFound('Payment method');
  });
  return paymentMethodRecord(method);
}

/** The row stays, so that past sales and payments keep their method. */
async function deactivatePaymentMethod(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const id = context.params.id ?? '';
  const [method] = await context.db.all<{ is_system: number }>('SELECT is_system FROM payment_methods WHERE id = ?', [
    id,
  ]);
  if (!method) return notFound('Payment method');
  if (method.is_system === 1) fail(422, 'System payment methods cannot be deleted. Deactivate it instead.');
  await context.db.run('UPDATE payment_methods SET is_active = 0 WHERE id = ?', [id]);
  return { message: 'Payment method deactivated.' };
}

function readPaymentMethod(id: string, body: JsonObject): PaymentMethodRow {
  const name = str(body.name) ?? invalid('name', 'The name field is required.');
  const type = str(body.type) ?? 'other';
  if (!PAYMENT_METHOD_TYPES.some((known) => known === type)) invalid('type', 'The selected type is invalid.');
  const isActive = body.is_active === undefined || bool(body.is_active);
  return { id, name, type, sort_order: num(body.sort_order), is_active: isActive ? 1 : 0 };
}

async function refuseTakenName(tx: AppDbTx, { id, name }: PaymentMethodRow): Promise<void> {
  const others = await tx.all('SELECT id FROM payment_methods WHERE name = ? COLLATE NOCASE AND id <> ?', [name, id]);
  if (others.length > 0) invalid('name', 'The name has already been taken.');
}

function paymentMethodRecord({ id, name, type, sort_order, is_active }: PaymentMethodRow) {
  return { id, name, type, sort_order, is_active: is_active === 1 };
}
