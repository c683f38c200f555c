import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, likePattern, str } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import { modelRef, person, WAREHOUSE } from '@/localapi/core/wire';
import type { MovementRecord } from '@/rules/records/StockRecords';

import { movementsSql, type MovementEntry } from './listAllMovements';
import { BESIDE_SALES, LEDGER_BESIDE_SALES, ledgerFor } from './ledgerFor';

export function registerMovements(router: Router): void {
  router.get('/inventory/movements', listMovements);
}

/** The count and the page only need the ledger; the other tables are only joined to the page's rows. */
async function listMovements(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  const { db, query } = context;
  const { ledger, where, params } = movementFilters(query);
  const total = await countRows(db, `${ledger} WHERE ${where}`, params);
  const found = await readPage<MovementEntry>(db, query, {
    perPage: 30,
    total,
    params,
    sql: movementsSql(ledgerFor(total, ledger), where),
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
  // A product, a lot and a time each have an index that finds fewer rows.
  if (!type || type === 'sale' || product || lot || from || to) return { ...filters, ledger: 'inventory_transactions' };
  return { ...filters, where: `${filters.where} AND ${BESIDE_SALES}`, ledger: LEDGER_BESIDE_SALES };
}

function movementRecord(moved: MovementEntry): MovementRecord {
  const { id, productId, referenceType } = moved;
  // In requests and replies, a goods receipt is a purchase order.
  const reference = referenceType === 'goods_receipt' ? 'purchase_order' : referenceType;
  return {
    id,
    product_id: productId,
    product: { id: productId, name: moved.productName },
    variant: null,
    type: moved.type,
    qty: moved.qty,
    qty_before: moved.qtyBefore,
    qty_after: moved.qtyAfter,
    warehouse: { id: WAREHOUSE.id, name: WAREHOUSE.name },
    reference_type: modelRef(reference),
    reference_id: moved.referenceId,
    lot_number: moved.lotNo,
    transacted_at: moved.transactedAt,
    created_by: person(moved.decidedBy),
    notes: moved.note,
  };
}
