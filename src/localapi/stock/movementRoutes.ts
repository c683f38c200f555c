import type { AppDbTx } from '@/devicedb/AppDb';
import { findRows } from '@/localapi/core/longTables';
import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, likePattern, str } from '@/localapi/core/params';
import { partsOfTime, readPageOfParts } from '@/localapi/core/partsOfTime';
import { readPage } from '@/localapi/core/readPage';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import { modelRef, person, WAREHOUSE } from '@/localapi/core/wire';
import type { MovementRecord } from '@/rules/records/StockRecords';

import { movementsSql, type MovementEntry } from './listAllMovements';
import { BESIDE_SALES, countSold, IN_PART, LEDGER_BESIDE_SALES, LEDGER_BY_TIME, ledgerFor } from './ledgerFor';

const PER_PAGE = 30;

interface MovementFilter {
  product: string | null;
  type: string | null;
  lot: string | null;
  from?: string;
  to?: string;
}

export function registerMovements(router: Router): void {
  router.get('/inventory/movements', listMovements);
}

async function listMovements(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  const { db, query } = context;
  const filter = {
    ...dayWindow(query.from, query.to),
    product: str(firstParam(query.product_id)),
    type: str(firstParam(query.type)),
    lot: str(firstParam(query.lot_number)),
  };
  const { from, to, product, lot } = filter;
  const isOnlyTime = (from || to) && !product && !lot;
  const page = isOnlyTime ? await readPeriod(db, query, filter) : await readFound(db, query, filter);
  return { ...page, data: page.data.map(movementRecord) };
}

async function readPeriod(db: AppDbTx, query: Query, { type, from, to }: MovementFilter) {
  const { where, params } = givenFilters([typeFilter(type)]);
  const inPart = `${IN_PART} AND ${where}`;
  return readPageOfParts<MovementEntry>(
    db,
    query,
    await partsOfTime(db, 'inventory_transactions', 'transacted_at', from, to),
    { from: `${LEDGER_BY_TIME} WHERE ${inPart}`, sql: movementsSql(LEDGER_BY_TIME, inPart), params, perPage: PER_PAGE },
  );
}

async function readFound(db: AppDbTx, query: Query, filter: MovementFilter) {
  const found = await findMovements(db, filter);
  const sql = movementsSql(ledgerFor(found.total), found.where);
  return readPage<MovementEntry>(db, query, { ...found, sql, perPage: PER_PAGE });
}

async function findMovements(db: AppDbTx, { product, type, lot, from, to }: MovementFilter) {
  const { where, params } = givenFilters([
    ['product_id = ?', product],
    typeFilter(type),
    ["batch_id IN (SELECT id FROM product_batches WHERE lot_no LIKE ? ESCAPE '!')", lot && likePattern(lot)],
    ['transacted_at >= ?', from],
    ['transacted_at < ?', to],
  ]);
  // A product and a lot each have an index that finds fewer rows.
  if (product || lot) return findRows(db, 'inventory_transactions', where, params);
  if (!type || type === 'sale') return { total: await countSold(db, `(${where})`, params), where, params };
  return findRows(db, LEDGER_BESIDE_SALES, `${where} AND ${BESIDE_SALES}`, params);
}

function typeFilter(type: string | null) {
  return [type === 'adjustment' ? "type IN (?, 'adjustment_in', 'adjustment_out')" : 'type = ?', type] as const;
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
