import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, likePattern, str } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import { modelRef, person, WAREHOUSE } from '@/localapi/core/wire';
import type { MovementRecord } from '@/rules/records/StockRecords';

import { BESIDE_SALES, LEDGER_BESIDE_SALES, ledgerFor } from './ledgerFor';

interface MovementRow {
  id: string;
  product_id: string;
  product_name: string;
  type: string;
  qty: number;
  qty_before: number;
  qty_after: number;
  reference_type: string | null;
  reference_id: string | null;
  lot_no: string | null;
  transacted_at: string;
  decided_by: string | null;
  note: string | null;
}

export function registerMovements(router: Router): void {
  router.get('/inventory/movements', listMovements);
}

/** The ledger alone answers the count and finds the page; only the page's rows meet the other tables. */
async function listMovements(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  const { db, query } = context;
  const { ledger, where, params } = movementFilters(query);
  const total = await countRows(db, `${ledger} WHERE ${where}`, params);
  const found = await readPage<MovementRow>(db, query, {
    perPage: 30,
    total,
    params,
    sql: `SELECT moved.id, moved.product_id, products.name AS product_name, moved.type, moved.qty, moved.qty_before,
      moved.qty_after, moved.reference_type, moved.reference_id, lots.lot_no, moved.transacted_at,
      users.name AS decided_by, moved.note
    FROM (
      SELECT rowid AS position, * FROM ${ledgerFor(total, ledger)} WHERE ${where}
      ORDER BY transacted_at DESC, rowid DESC LIMIT ? OFFSET ?
    ) AS moved
    JOIN products ON products.id = moved.product_id
    LEFT JOIN product_batches lots ON lots.id = moved.batch_id
    LEFT JOIN stock_adjustments adjustments
      ON adjustments.id = moved.reference_id AND moved.reference_type = 'stock_adjustment'
    LEFT JOIN batch_disposals disposals
      ON disposals.id = moved.reference_id AND moved.reference_type = 'batch_disposal'
    LEFT JOIN users ON users.id = ifnull(adjustments.decided_by, disposals.decided_by)
    ORDER BY moved.transacted_at DESC, moved.position DESC`,
  });
  return { ...found, data: found.data.map(movementRecord) };
}

function movementFilters(query: Query) {
  const { from, to } = dayWindow(query.from, query.to);
  const product = str(firstParam(query.product_id));
  const type = str(firstParam(query.type));
  const lot = str(firstParam(query.lot_number));
  const filters = givenFilters([
    ['product_id = ?', product],
    type === 'adjustment' ? ["type IN (?, 'adjustment_in', 'adjustment_out')", type] : ['type = ?', type],
    ["batch_id IN (SELECT id FROM product_batches WHERE lot_no LIKE ? ESCAPE '!')", lot && likePattern(lot)],
    ['transacted_at >= ?', from],
    ['transacted_at < ?', to],
  ]);
  // A product, a lot and a time have indexes of their own, which find less.
  if (!type || type === 'sale' || product || lot || from || to) return { ...filters, ledger: 'inventory_transactions' };
  return { ...filters, where: `${filters.where} AND ${BESIDE_SALES}`, ledger: LEDGER_BESIDE_SALES };
}

function movementRecord(row: MovementRow): MovementRecord {
  const { id, product_id, type, qty, qty_before, qty_after, reference_id, transacted_at } = row;
  // On the wire a goods receipt is a purchase order.
  const reference = row.reference_type === 'goods_receipt' ? 'purchase_order' : row.reference_type;
  return {
    id,
    product_id,
    product: { id: product_id, name: row.product_name },
    variant: null,
    type,
    qty,
    qty_before,
    qty_after,
    warehouse: { id: WAREHOUSE.id, name: WAREHOUSE.name },
    reference_type: modelRef(reference),
    reference_id,
    lot_number: row.lot_no,
    transacted_at,
    created_by: person(row.decided_by),
    notes: row.note,
  };
}
