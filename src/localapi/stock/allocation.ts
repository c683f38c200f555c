import type { AppDbTx } from '@/devicedb/AppDb';

import { readReservations, unreserved } from './availability';
import { outsideLots, readProductStock, sellableLots, todayKey, type ProductStock } from './lots';
import { dispenseTx, InsufficientStockError, QTY_TOLERANCE, restockTx } from './movements';

/** What sells goods: a register sale or an order. */
type SaleReference = 'pos_transaction' | 'order';

export interface AllocationPart {
  /** Null for stock outside lots. */
  batchId: string | null;
  qty: number;
}

/** Splits a quantity over the product's lots, first expiry first, then over what lies outside them. */
export async function allocateFefo(
  db: AppDbTx,
  productId: string,
  baseQty: number,
  { today = todayKey(), allowOversell = false } = {},
): Promise<AllocationPart[]> {
  return allocate(await readProductStock(db, productId), baseQty, today, allowOversell);
}

/** Takes one line of a document out of stock, as one movement for each lot that it draws from. */
export async function dispenseForDocumentTx(
  tx: AppDbTx,
  line: {
    productId: string;
    baseQty: number;
    referenceType: SaleReference;
    referenceId: string;
    note: string | null;
    allowOversell: boolean;
    at: string;
    /** From `readReservations`, without the document's own order: read once, they serve all its lines. */
    reservations?: ReadonlyMap<string, number>;
  },
): Promise<void> {
  const { productId, baseQty, referenceType, referenceId, note, allowOversell, at, reservations } = line;
  const today = todayKey(at);
  const stock = await readProductStock(tx, productId);
  if (!allowOversell) {
    const reserved = (reservations ?? (await readReservations(tx, referenceId))).get(productId) ?? 0;
    const available = unreserved(stock, reserved, today);
    if (baseQty > available + QTY_TOLERANCE) {
      throw new InsufficientStockError(productId, stock.name, Math.max(0, available), baseQty);
    }
  }
  const parts = stock.tracksBatches
    ? allocate(stock, baseQty, today, allowOversell)
    : [{ batchId: null, qty: baseQty }];
  for (const part of parts) {
    await dispenseTx(tx, { productId, ...part, allowOversell, referenceType, referenceId, note, at });
  }
}

/** The lot that goods come back to: none when their product has stopped tracking lots. */
const HOME_LOT = '(SELECT iif(track_batches, batch_id, NULL) FROM products WHERE products.id = product_id)';

/** Puts everything that a document sold back into the lots it came from. */
export async function restockForReferenceTx(
  tx: AppDbTx,
  document: {
    referenceType: SaleReference;
    referenceId: string;
    returnType: string;
    returnReferenceType: string;
    note: string | null;
    at: string;
  },
): Promise<void> {
  const { referenceType, referenceId, returnType, returnReferenceType, note, at } = document;
  const sold = await tx.all<{ productId: string; batchId: string | null; qty: number }>(
    `SELECT product_id AS productId, ${HOME_LOT} AS batchId, -qty AS qty FROM inventory_transactions
    WHERE reference_type = ? AND reference_id = ? AND type = 'sale'
    ORDER BY rowid`,
    [referenceType, referenceId],
  );
  for (const part of sold) {
    await restockTx(tx, {
      ...part,
      type: returnType,
      referenceType: returnReferenceType,
      referenceId,
      note,
      at,
    });
  }
}

const RETURNS_OF: Record<SaleReference, (documentId: string) => string> = {
  pos_transaction: (id) => `SELECT id FROM pos_returns WHERE sale_id = ${id}`,
  order: (id) => `SELECT id FROM order_returns WHERE order_id = ${id}`,
};

/**
 * Puts a part of one product back into the lots that the document drew from, each up to what it gave less what
 * earlier returns brought back. What is left over goes outside lots.
 */
export async function restockQtyTx(
  tx: AppDbTx,
  goods: {
    referenceType: SaleReference;
    referenceId: string;
    productId: string;
    baseQty: number;
    returnReferenceType: 'pos_return' | 'order_return';
    returnReferenceId: string;
    note: string | null;
    at: string;
  },
): Promise<void> {
  const { referenceType, referenceId, productId, baseQty, returnReferenceType, returnReferenceId, note, at } = goods;
  const sold = await tx.all<AllocationPart>(
    `SELECT ${HOME_LOT} AS batchId, -qty AS qty FROM inventory_transactions
    WHERE reference_type = ? AND reference_id = ? AND type = 'sale' AND product_id = ?
    ORDER BY rowid`,
    [referenceType, referenceId, productId],
  );
  const returned = await tx.all<AllocationPart>(
    `SELECT batch_id AS batchId, sum(qty) AS qty FROM inventory_transactions
    WHERE reference_type = ? AND reference_id IN (${RETURNS_OF[referenceType]('?')})
      AND type = 'sale_return' AND product_id = ?
    GROUP BY batch_id`,
    [returnReferenceType, referenceId, productId],
  );
  for (const part of partsToRefill(sold, returned, baseQty)) {
    await restockTx(tx, {
      productId,
      ...part,
      type: 'sale_return',
      referenceType: returnReferenceType,
      referenceId: returnReferenceId,
      note,
      at,
    });
  }
}

function allocate(stock: ProductStock, baseQty: number, today: string, allowOversell: boolean): AllocationPart[] {
  const sources = [
    ...sellableLots(stock.lots, today).map((lot) => ({ batchId: lot.id, qty: lot.qtyRemaining })),
    { batchId: null, qty: outsideLots(stock) },
  ];
  const { parts, rest } = take(sources, baseQty);
  if (rest <= QTY_TOLERANCE) return parts;
  if (!allowOversell) throw new InsufficientStockError(stock.productId, stock.name, baseQty - rest, baseQty);
  return [...parts, { batchId: null, qty: rest }];
}

function partsToRefill(sold: AllocationPart[], returned: AllocationPart[], baseQty: number): AllocationPart[] {
  const back = new Map(returned.map((part) => [part.batchId, part.qty]));
  const open = sold.map(({ batchId, qty }) => {
    const already = Math.min(back.get(batchId) ?? 0, qty);
    back.set(batchId, (back.get(batchId) ?? 0) - already);
    return { batchId, qty: qty - already };
  });
  const { parts, rest } = take(open, baseQty);
  return rest > QTY_TOLERANCE ? [...parts, { batchId: null, qty: rest }] : parts;
}

/** Takes from the sources in their order until the need is met. */
function take(sources: readonly AllocationPart[], need: number): { parts: AllocationPart[]; rest: number } {
  const parts: AllocationPart[] = [];
  let rest = need;
  for (const { batchId, qty } of sources) {
    const taken = Math.min(qty, rest);
    if (taken <= QTY_TOLERANCE) continue;
    parts.push({ batchId, qty: taken });
    rest -= taken;
  }
  return { parts, rest };
}
