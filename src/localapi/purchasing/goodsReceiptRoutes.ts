import type { AppDb } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { assertSafe } from '@/localapi/core/assertSafe';
import { requirePermission } from '@/localapi/core/guards';
import { numberFrom } from '@/localapi/core/numberFrom';
import { trimmed } from '@/localapi/core/params';
import { invalid, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { isMade, requestId } from '@/localapi/core/requestId';
import { isObject, type JsonObject } from '@/rules/jsonObject';
import { cents } from '@/rules/money';
import { roundQty } from '@/rules/roundQty';

import { confirmReceiptTx } from './confirmReceipt';
import { cancelDraftTx, createDraftTx, updateDraftTx, type ReceiptDraft, type ReceiptLine } from './goodsReceiptDrafts';
import { findReceipt, listReceipts } from './goodsReceiptRecords';
import { readPriceUpdate } from './priceUpdates';
import { ensureSupplierTx } from './suppliers';

export function registerGoodsReceipts(router: Router): void {
  router.get('/inventory/goods-receipts', listGoodsReceipts);
  router.get('/inventory/goods-receipts/:id', showGoodsReceipt);
  router.post('/inventory/goods-receipts', createGoodsReceipt);
  router.put('/inventory/goods-receipts/:id', updateGoodsReceipt);
  router.delete('/inventory/goods-receipts/:id', cancelGoodsReceipt);
  router.post('/inventory/goods-receipts/:id/confirm', confirmGoodsReceipt);
}

async function listGoodsReceipts(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  return listReceipts(context.db, context.query);
}

async function showGoodsReceipt(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  return { data: await findReceipt(context.db, context.params.id ?? '') };
}

async function createGoodsReceipt(context: RouteContext) {
  const actor = requirePermission(context, 'inventory.receive');
  const { body, db } = context;
  const draft = await readDraft(db, body);
  const id = await requestId(context);
  const data = await inTransaction(db, async (tx) => {
    if (!(await isMade(tx, 'goods_receipts', id))) await createDraftTx(tx, id, draft, actor);
    return findReceipt(tx, id);
  });
  return ok({ message: 'Purchase order saved as draft.', data }, 201);
}

async function updateGoodsReceipt(context: RouteContext) {
  const actor = requirePermission(context, 'inventory.receive');
  const { body, db } = context;
  const { id = '' } = context.params;
  const draft = await readDraft(db, body);
  const data = await inTransaction(db, async (tx) => {
    await updateDraftTx(tx, id, draft, actor);
    return findReceipt(tx, id);
  });
  return { message: 'Purchase order updated.', data };
}

async function cancelGoodsReceipt(context: RouteContext) {
  requirePermission(context, 'inventory.receive');
  await context.db.transaction((tx) => cancelDraftTx(tx, context.params.id ?? ''));
  return { message: 'Purchase order deleted.' };
}

async function confirmGoodsReceipt(context: RouteContext) {
  const actor = requirePermission(context, 'inventory.receive');
  const { id = '' } = context.params;
  const data = await inTransaction(context.db, async (tx) => {
    await confirmReceiptTx(tx, id, actor.id);
    return findReceipt(tx, id);
  });
  return { message: 'Purchase order confirmed. Stock updated.', data };
}

async function readDraft(db: AppDb, body: JsonObject): Promise<ReceiptDraft> {
  const receivedDate = trimmed(body.received_date) ?? '';
  if (!/^\d{4}-\d\d-\d\d$/.test(receivedDate)) invalid('received_date', 'Received date must be YYYY-MM-DD.');
  const items: unknown[] = Array.isArray(body.items) ? body.items : [];
  if (items.length === 0) invalid('items', 'Add at least one item.');
  const lines = items.map(readLine);
  assertKept(lines);
  const missing = await db.all('SELECT 1 FROM json_each(?) WHERE value NOT IN (SELECT id FROM products) LIMIT 1', [
    JSON.stringify(lines.map(({ productId }) => productId)),
  ]);
  if (missing.length > 0) invalid('items', 'A product on this receipt was not found.');
  return {
    receivedDate,
    supplierId: await readSupplier(db, body),
    referenceNo: trimmed(body.reference_no),
    notes: trimmed(body.notes),
    lines,
  };
}

function readLine(item: unknown): ReceiptLine {
  const line = isObject(item) ? item : {};
  const isPack = line.receipt_uom === 'pack';
  return {
    productId: trimmed(line.product_id) ?? '',
    quantity: roundQty(numberFrom(line.quantity) ?? 0),
    cost: cents(numberFrom(line.unit_cost ?? 0) ?? -1),
    packUnit: isPack ? (trimmed(line.unit) ?? 'pack') : null,
    packSize: (isPack && numberFrom(line.pack_size)) || 1,
    lotNo: trimmed(line.lot_number),
    expiryDate: trimmed(line.expiry_date),
    priceUpdate: readPriceUpdate(line.price_update, cents),
  };
}

/** Refuses a line whose numbers, or whose effect on the total, are too large to be stored. */
function assertKept(lines: readonly ReceiptLine[]): void {
  let total = 0;
  for (const [index, { quantity, packSize, cost, priceUpdate }] of lines.entries()) {
    const field = `items.${index}`;
    total += cost * quantity;
    assertSafe(`${field}.quantity`, quantity, packSize, quantity * packSize);
    assertSafe(`${field}.unit_cost`, cost, total);
    const levelPrices = priceUpdate?.price_levels.map(({ price }) => price) ?? [];
    assertSafe(`${field}.selling_price`, priceUpdate?.selling_price ?? 0, ...levelPrices);
  }
}

/** An unknown supplier is created at once, and is kept even if the receipt is refused. */
async function readSupplier(db: AppDb, body: JsonObject): Promise<string | null> {
  const id = trimmed(body.supplier_id);
  if (id !== null) {
    const found = await db.all('SELECT 1 FROM suppliers WHERE id = ?', [id]);
    return found.length > 0 ? id : invalid('supplier_id', 'Supplier not found.');
  }
  const name = trimmed(body.supplier_name);
  if (name === null) return null;
  return inTransaction(db, (tx) => ensureSupplierTx(tx, name));
}
