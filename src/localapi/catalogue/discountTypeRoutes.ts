import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { saveRow } from '@/devicedb/rows';
import { assertSafe } from '@/localapi/core/assertSafe';
import { requirePermission } from '@/localapi/core/guards';
import { numberFrom } from '@/localapi/core/numberFrom';
import { bool, trimmed } from '@/localapi/core/params';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { isMade, requestId } from '@/localapi/core/requestId';
import type { JsonObject } from '@/rules/jsonObject';
import { cents } from '@/rules/money';

import {
  createDiscountTypeTx,
  discountRecord,
  listDiscountRows,
  PLAIN_DISCOUNT,
  removesVat,
  type DiscountTypeRow,
} from './discountTypes';

export function registerDiscountTypes(router: Router): void {
  router.get('/discount-types', listDiscountTypes);
  router.post('/discount-types', createDiscountType);
  router.patch('/discount-types/:id', updateDiscountType);
  router.delete('/discount-types/:id', deactivateDiscountType);
}

async function listDiscountTypes(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  return { data: (await listDiscountRows(context.db)).map(discountRecord) };
}

async function createDiscountType(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const { db, body } = context;
  const id = await requestId(context);
  const type = body.type === 'fixed_amount' ? 'fixed_amount' : 'percentage';
  const discount = readDiscount(
    { name: null, value: null, requires_vat_exemption: false, ...body },
    { ...PLAIN_DISCOUNT, id, name: '', code: trimmed(body.code), type, value: 0 },
  );
  const data = await inTransaction(db, async (tx) => {
    if (await isMade(tx, 'discount_types', id)) return discountRecord(await findDiscount(tx, id));
    const namesakes = await tx.all('SELECT 1 FROM discount_types WHERE code = ? COLLATE NOCASE', [discount.code]);
    if (namesakes.length > 0) invalid('code', 'The code has already been taken.');
    return discountRecord(await createDiscountTypeTx(tx, discount));
  });
  return ok({ data }, 201);
}

async function updateDiscountType(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const data = await inTransaction(context.db, async (tx) => {
    const discount = readDiscount(context.body, await findDiscount(tx, context.params.id));
    await saveRow(tx, 'discount_types', discount.id, { ...discount, updated_at: new Date().toISOString() });
    return discountRecord(discount);
  });
  return { data };
}

/** The row is kept, so that past sales keep their discount. */
async function deactivateDiscountType(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  await context.db.transaction(async (tx) => {
    const { id, is_system } = await findDiscount(tx, context.params.id);
    if (is_system === 1) fail(422, 'System discount types cannot be deleted.');
    await saveRow(tx, 'discount_types', id, { is_active: 0, updated_at: new Date().toISOString() });
  });
  return { message: 'Discount type deactivated.' };
}

/** The stored discount type with the changes from the request. Its code and kind never change. */
function readDiscount(body: JsonObject, stored: DiscountTypeRow): DiscountTypeRow {
  const text = (field: 'description' | 'id_label' | 'id_placeholder') =>
    field in body ? trimmed(body[field]) : stored[field];
  const flag = (field: 'is_active' | 'requires_id' | 'requires_approval' | 'requires_vat_exemption') =>
    field in body ? Number(bool(body[field])) : stored[field];
  const discount: DiscountTypeRow = {
    ...stored,
    name: 'name' in body ? (trimmed(body.name) ?? invalid('name', 'The name field is required.')) : stored.name,
    value: 'value' in body ? readValue(body.value, stored.type) : stored.value,
    applies_to: 'applies_to' in body ? scopeOf(body.applies_to) : stored.applies_to,
    modules_visibility: 'modules_visibility' in body ? modulesOf(body.modules_visibility) : stored.modules_visibility,
    description: text('description'),
    id_label: text('id_label'),
    id_placeholder: text('id_placeholder'),
    is_active: flag('is_active'),
    requires_id: flag('requires_id'),
    requires_approval: flag('requires_approval'),
    requires_vat_exemption: flag('requires_vat_exemption'),
  };
  const isWrong = discount.requires_vat_exemption === 1 && !removesVat(discount);
  // A type that was stored before this rule existed can still be switched off.
  if (isWrong && ('requires_vat_exemption' in body || discount.is_active === 1)) {
    invalid('requires_vat_exemption', 'A discount that removes VAT must be a percentage.');
  }
  return discount;
}

function scopeOf(value: unknown): string {
  return value === 'line_item' ? 'line_item' : 'transaction';
}

function modulesOf(value: unknown): string | null {
  return Array.isArray(value) ? JSON.stringify(value) : null;
}

function readValue(value: unknown, type: DiscountTypeRow['type']): number {
  const amount = numberFrom(value);
  if (amount === null || amount < 0) return invalid('value', 'The value field must be a number of at least 0.');
  if (type === 'fixed_amount') {
    assertSafe('value', cents(amount));
    return cents(amount);
  }
  return amount <= 100 ? amount : invalid('value', 'The value field must not be greater than 100.');
}

async function findDiscount(db: AppDbTx, id: string | undefined): Promise<DiscountTypeRow> {
  return (await listDiscountRows(db)).find((discount) => discount.id === id) ?? notFound('Discount type');
}
