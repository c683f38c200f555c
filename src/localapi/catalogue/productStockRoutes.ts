import { inTransaction } from '@/devicedb/inTransaction';
import { saveRow } from '@/devicedb/rows';
import { getStoreSettings } from '@/devicedb/storeSettings';
import { requirePermission } from '@/localapi/core/guards';
import { trimmed } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import { readDay } from '@/localapi/core/readDay';
import { invalid, notFound } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { localBranch } from '@/localapi/people/localIdentity';
import { reservedQty } from '@/localapi/stock/availability';
import { phDayKey } from '@/rules/businessTime';
import { type Centavos, pesos } from '@/rules/money';
import type { LotRecord } from '@/rules/records/ProductRecord';
import type { ProductStockRecord } from '@/rules/records/StockRecords';
import { roundQty } from '@/rules/roundQty';

import { findProduct } from './productQueries';
import { canSeeCost } from './productRecord';

interface LotRow {
  id: string;
  lot_no: string;
  expiry_date: string | null;
  qty_remaining: number;
  /** Everything that was ever received, or null if nothing was. */
  received: number | null;
  unit_cost: Centavos;
  received_at: string;
  is_active: number;
}

export function registerProductStock(router: Router): void {
  router.get('/products/:id/inventory', showStock);
  router.get('/products/:id/batches', listLots);
  router.patch('/products/:id/batches/:batch', correctLot);
}

async function showStock(context: RouteContext) {
  requirePermission(context, 'products.read');
  const { db } = context;
  const { id } = await findProduct(db, context.params.id);
  const [stock] = await db.all<{ qty_on_hand: number; reorder_point: number; avg_cost: Centavos }>(
    'SELECT qty_on_hand, reorder_point, avg_cost FROM inventory WHERE product_id = ?',
    [id],
  );
  if (!stock) return { data: [] };
  const row: ProductStockRecord = {
    id,
    product_id: id,
    branch: localBranch(await getStoreSettings(db)),
    warehouse: null,
    warehouse_id: null,
    variant: null,
    qty_on_hand: stock.qty_on_hand,
    qty_reserved: await reservedQty(db, id),
    reorder_point: stock.reorder_point,
    avg_cost: canSeeCost(context.user) ? pesos(stock.avg_cost) : null,
  };
  return { data: [row] };
}

/** All lots, including empty and recalled ones, first expiry first. */
async function listLots(context: RouteContext) {
  requirePermission(context, 'products.read');
  const { db } = context;
  const { id } = await findProduct(db, context.params.id);
  const found = await readPage<LotRow>(db, context.query, {
    perPage: 100,
    total: await countRows(db, 'product_batches WHERE product_id = ?', [id]),
    params: [id],
    sql: `SELECT id, lot_no, expiry_date, qty_remaining, unit_cost, received_at, is_active,
      (
        SELECT sum(qty) FROM inventory_transactions
        WHERE batch_id = product_batches.id AND qty > 0 AND type <> 'sale_return'
      ) AS received
    FROM product_batches WHERE product_id = ?
    ORDER BY expiry_date IS NULL, expiry_date, received_at, rowid
    LIMIT ? OFFSET ?`,
  });
  const showsCost = canSeeCost(context.user);
  return { ...found, data: found.data.map((lot) => lotRecord(lot, showsCost)) };
}

/** Corrects a mistyped number or expiry date. Fields that the request leaves out stay as they are. */
async function correctLot(context: RouteContext) {
  requirePermission(context, 'inventory.adjust');
  const { body, db, params } = context;
  const { id: productId = '', batch = '' } = params;
  const data = await inTransaction(db, async (tx) => {
    const [lot = notFound('Batch')] = await tx.all<Pick<LotRow, 'lot_no' | 'expiry_date'>>(
      'SELECT lot_no, expiry_date FROM product_batches WHERE id = ? AND product_id = ?',
      [batch, productId],
    );
    const lotNo = 'lot_number' in body ? readLotNo(body.lot_number) : lot.lot_no;
    const expiry = 'expiry_date' in body ? readDay('expiry_date', body.expiry_date) : lot.expiry_date;
    const twins = await tx.all(
      `SELECT 1 FROM product_batches
      WHERE product_id = ? AND id <> ? AND lot_no = ? COLLATE NOCASE AND ifnull(expiry_date, '') = ifnull(?, '')`,
      [productId, batch, lotNo, expiry],
    );
    if (twins.length > 0) invalid('lot_number', 'A batch with this lot number and expiry date already exists.');
    await saveRow(tx, 'product_batches', batch, { lot_no: lotNo, expiry_date: expiry });
    // Makes the register fetch the product and its lots again.
    await saveRow(tx, 'products', productId, { updated_at: new Date().toISOString() });
    return { id: batch, lot_number: lotNo, expiry_date: expiry };
  });
  return { message: 'Batch updated.', data };
}

function readLotNo(value: unknown): string {
  return trimmed(value) ?? invalid('lot_number', 'The lot number field is required.');
}

function lotRecord(lot: LotRow, showsCost: boolean): LotRecord {
  return {
    id: lot.id,
    batch_no: null,
    lot_number: lot.lot_no,
    received_date: phDayKey(lot.received_at),
    expiry_date: lot.expiry_date || null,
    remaining_quantity: lot.qty_remaining,
    received_quantity: roundQty(lot.received ?? lot.qty_remaining),
    cost_per_unit: showsCost ? pesos(lot.unit_cost) : null,
    is_active: lot.is_active === 1,
    is_reserved: false,
    branch: null,
  };
}
