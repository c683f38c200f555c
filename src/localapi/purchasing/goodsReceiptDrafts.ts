import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow, saveRow } from '@/devicedb/rows';
import { canSeeCost } from '@/localapi/catalogue/productRecord';
import { staffCan } from '@/localapi/core/guards';
import { nextRefTx } from '@/localapi/core/sequences';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { UserError } from '@/localapi/core/UserError';
import { groupByProduct } from '@/localapi/stock/groupByProduct';
import { baseQuantity } from '@/rules/baseQuantity';
import { isValidDayKey } from '@/rules/businessTime';
import { parseJsonObject } from '@/rules/jsonObject';
import type { PriceUpdate } from '@/rules/records/GoodsReceiptRecord';
import { type Centavos, roundCentavos } from '@/rules/money';
import { newId } from '@/rules/newId';

import { readPriceUpdate } from './priceUpdates';

export interface ReceiptDraft {
  receivedDate: string;
  supplierId: string | null;
  referenceNo: string | null;
  notes: string | null;
  lines: ReceiptLine[];
}

export interface ReceiptLine {
  productId: string;
  /** In the received unit; the cost in centavos is for the same unit. */
  quantity: number;
  cost: Centavos;
  /** The pack's name, or null for goods received in the base unit. */
  packUnit: string | null;
  packSize: number;
  lotNo: string | null;
  expiryDate: string | null;
  priceUpdate: PriceUpdate<Centavos> | null;
}

/** The new prices of a line, as they are stored until the receipt is confirmed. */
interface StagedPrices {
  new_selling_price: Centavos | null;
  price_update: string | null;
}

export async function createDraftTx(tx: AppDbTx, id: string, entered: ReceiptDraft, actor: SessionUser): Promise<void> {
  assertLines(entered.lines);
  const draft = await withCosts(tx, entered, actor);
  await insertRow(tx, 'goods_receipts', {
    id,
    receipt_no: await nextRefTx(tx, 'GR'),
    ...receiptColumns(draft),
    created_by: actor.id,
    created_at: new Date().toISOString(),
  });
  await replaceLines(tx, id, draft.lines, actor);
}

export async function updateDraftTx(tx: AppDbTx, id: string, entered: ReceiptDraft, actor: SessionUser): Promise<void> {
  assertLines(entered.lines);
  const { status } = await findReceiptTx(tx, id);
  if (status !== 'draft') throw new UserError('Only a draft can be edited.');
  const draft = await withCosts(tx, entered, actor);
  await replaceLines(tx, id, draft.lines, actor);
  await saveRow(tx, 'goods_receipts', id, receiptColumns(draft));
}

/** The draft keeps its number and lines, but disappears from all lists. */
export async function cancelDraftTx(tx: AppDbTx, id: string): Promise<void> {
  const { status } = await findReceiptTx(tx, id);
  if (status !== 'draft') throw new UserError('Only a draft can be cancelled.');
  await saveRow(tx, 'goods_receipts', id, { status: 'cancelled' });
}

export async function findReceiptTx(tx: AppDbTx, id: string): Promise<{ receipt_no: string | null; status: string }> {
  const [receipt] = await tx.all<{ receipt_no: string | null; status: string }>(
    'SELECT receipt_no, status FROM goods_receipts WHERE id = ?',
    [id],
  );
  if (!receipt) throw new UserError('Receipt not found.');
  return receipt;
}

function assertLines(lines: readonly ReceiptLine[]): void {
  for (const { quantity, cost, packSize, expiryDate } of lines) {
    if (!(quantity > 0)) throw new UserError('Quantities must be above zero.');
    if (!(cost >= 0)) throw new UserError('Cost cannot be negative.');
    if (!(packSize >= 1)) throw new UserError('Pack size must be at least 1.');
    if (expiryDate !== null && !isValidDayKey(expiryDate)) throw new UserError('Expiry must be YYYY-MM-DD.');
  }
}

/**
 * Someone who may not see costs can't know what the goods cost: unless they enter a cost, the product's own applies.
 */
async function withCosts(tx: AppDbTx, draft: ReceiptDraft, actor: SessionUser): Promise<ReceiptDraft> {
  if (canSeeCost(actor)) return draft;
  const products = await tx.all<{ id: string; cost_price: number }>(
    'SELECT id, cost_price FROM products WHERE id IN (SELECT value FROM json_each(?))',
    [JSON.stringify(draft.lines.map(({ productId }) => productId))],
  );
  const costs = new Map(products.map(({ id, cost_price: cost }) => [id, cost]));
  const lines = draft.lines.map((line) => ({
    ...line,
    cost: line.cost || (costs.get(line.productId) ?? 0) * line.packSize,
  }));
  return { ...draft, lines };
}

function receiptColumns({ supplierId, receivedDate, referenceNo, notes, lines }: ReceiptDraft) {
  return {
    supplier_id: supplierId,
    receipt_date: receivedDate,
    reference_no: referenceNo,
    notes,
    // Uses the costs as entered, while stock is valued at the rounded cost of a base unit.
    total_cost: lines.reduce((sum, { cost, quantity }) => sum + roundCentavos(cost * quantity), 0),
  };
}

async function replaceLines(tx: AppDbTx, id: string, lines: readonly ReceiptLine[], actor: SessionUser): Promise<void> {
  const staged = staffCan(actor, 'products.update')
    ? lines.map(({ priceUpdate }) => stage(priceUpdate))
    : await keepStagedPrices(tx, id, lines);
  const writes = [tx.run('DELETE FROM goods_receipt_items WHERE receipt_id = ?', [id])];
  for (const [index, line] of lines.entries()) {
    writes.push(
      insertRow(tx, 'goods_receipt_items', {
        id: newId(),
        receipt_id: id,
        product_id: line.productId,
        qty: line.quantity,
        receive_uom: line.packUnit,
        pack_size: line.packSize,
        base_qty: baseQuantity(line.quantity, line.packSize),
        unit_cost: roundCentavos(line.cost / line.packSize),
        pack_cost: line.cost,
        lot_no: line.lotNo,
        expiry_date: line.expiryDate,
        new_selling_price: staged[index]?.new_selling_price ?? null,
        price_update: staged[index]?.price_update ?? null,
      }),
    );
  }
  await Promise.all(writes);
}

function stage(update: PriceUpdate<Centavos> | null): StagedPrices | undefined {
  if (!update) return undefined;
  const { selling_price: price } = update;
  return { new_selling_price: price !== null && price > 0 ? price : null, price_update: JSON.stringify(update) };
}

/**
 * Someone who may not set prices keeps the prices that others have staged for the draft's products. If a product is on
 * fewer lines now, the last one takes over what the others held: of two prices for one level, the later counts.
 */
async function keepStagedPrices(
  tx: AppDbTx,
  id: string,
  lines: readonly ReceiptLine[],
): Promise<(StagedPrices | undefined)[]> {
  const rows = await tx.all<StagedPrices & { product_id: string }>(
    'SELECT product_id, new_selling_price, price_update FROM goods_receipt_items WHERE receipt_id = ? ORDER BY rowid',
    [id],
  );
  const staged = groupByProduct(rows, (row) => row);
  const lastLines = new Map(lines.map(({ productId }, index) => [productId, index]));
  return lines.map(({ productId }, index) => {
    const before = staged.get(productId) ?? [];
    return joined(before.splice(0, lastLines.get(productId) === index ? before.length : 1));
  });
}

function joined(staged: readonly StagedPrices[]): StagedPrices | undefined {
  if (staged.length < 2) return staged[0];
  const updates = staged.flatMap((line) => readPriceUpdate(parseJsonObject(line.price_update), roundCentavos) ?? []);
  return stage({
    selling_price: staged.findLast((line) => line.new_selling_price !== null)?.new_selling_price ?? null,
    price_levels: updates.flatMap((update) => update.price_levels),
  });
}
