import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow, saveRow } from '@/devicedb/rows';
import { assertCan, staffCan } from '@/localapi/core/guards';
import { nextRefTx } from '@/localapi/core/sequences';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { UserError } from '@/localapi/core/UserError';
import { roundQty } from '@/rules/roundQty';

import { beyondStock, outsideLots, readProductStock } from './lots';
import { adjustTx, QTY_TOLERANCE } from './movements';
import { findPending, listRequests, type AskedChange, type RequestFilter, type StockRequest } from './stockRequests';

/** The stored reason for a difference that was found by counting. */
export const COUNT_REASON = 'count_correction';

/** Why stock may be corrected. */
export type AdjustmentReason = typeof COUNT_REASON | 'damaged' | 'lost' | 'found' | 'other';

interface AdjustmentRow {
  adjustment_no: string | null;
  product_id: string;
  batch_id: string | null;
  delta: number;
  reason: string;
  note: string | null;
  status: string;
}

export async function requestAdjustmentTx(
  tx: AppDbTx,
  adjustment: {
    id: string;
    productId: string;
    delta: number;
    reason: AdjustmentReason;
    note: string;
    batchId: string | null;
    actor: SessionUser;
  },
): Promise<StockRequest> {
  const { id, productId, delta, reason, note, batchId, actor } = adjustment;
  assertCan(actor, 'inventory.adjust', 'You can’t adjust stock.');
  const isApproved = staffCan(actor, 'inventory.approve_adjustment');
  // Before the first write, because other requests can read unfinished changes.
  if (isApproved) await findPlace(tx, { productId, batchId, delta, reason });

  await insertRow(tx, 'stock_adjustments', {
    id,
    adjustment_no: await nextRefTx(tx, 'ADJ'),
    product_id: productId,
    batch_id: batchId,
    delta,
    reason,
    note,
    requested_by: actor.id,
    created_at: new Date().toISOString(),
  });
  if (!isApproved) return { id, status: 'pending' };
  await approveAdjustmentTx(tx, id, actor);
  return { id, status: 'approved' };
}

export async function approveAdjustmentTx(
  tx: AppDbTx,
  id: string,
  decider: SessionUser,
  reviewNotes: string | null = null,
): Promise<void> {
  assertCan(decider, 'inventory.approve_adjustment', 'Only a manager can approve stock adjustments.');
  const {
    product_id: productId,
    batch_id,
    delta,
    adjustment_no,
    reason,
    note,
  } = await findPending<AdjustmentRow>(tx, 'adjustment', id);
  const { batchId, oversold } = await findPlace(tx, { productId, batchId: batch_id, delta, reason });
  const at = new Date().toISOString();
  const movement = {
    productId,
    referenceType: 'stock_adjustment',
    referenceId: id,
    note: [adjustment_no, reason, note].filter(Boolean).join(' · '),
    at,
  };
  if (oversold > 0) await adjustTx(tx, { ...movement, delta: oversold });
  await adjustTx(tx, { ...movement, batchId, delta });
  await decide(tx, id, { status: 'approved', decider, at, reviewNotes });
}

export async function rejectAdjustmentTx(
  tx: AppDbTx,
  id: string,
  decider: SessionUser,
  reviewNotes: string,
): Promise<void> {
  assertCan(decider, 'inventory.approve_adjustment', 'Only a manager can reject stock adjustments.');
  await findPending(tx, 'adjustment', id);
  await decide(tx, id, { status: 'rejected', decider, at: new Date().toISOString(), reviewNotes });
}

interface AskedAdjustment extends AskedChange {
  adjustmentNo: string | null;
  delta: number;
}

export function listAdjustments(db: AppDbTx, filter?: RequestFilter): Promise<AskedAdjustment[]> {
  return listRequests<AskedAdjustment>(db, 'adjustment', 'adjustment_no AS adjustmentNo, delta', filter);
}

/** A change that is waiting for a decision. Without a lot, it is of stock outside of lots. */
export interface WaitingChange {
  batch_id: string | null;
  delta: number;
}

/** What is missing has left the shelf already, and what was found is on it: a count would book it again. */
export function readWaitingChanges(db: AppDbTx, productId: string): Promise<WaitingChange[]> {
  return db.all(
    `SELECT batch_id, delta FROM stock_adjustments WHERE product_id = ?1 AND status = 'pending'
    UNION ALL SELECT batch_id, -qty FROM batch_disposals WHERE product_id = ?1 AND status = 'pending'`,
    [productId],
  );
}

interface Place {
  /** The lot on which to book a difference, or null for outside of lots. */
  batchId: string | null;
  /** How much of what a count misses was sold without being booked on a lot. It has already left the stock. */
  oversold: number;
}

/** Refuses more than the stock there contains. */
async function findPlace(
  tx: AppDbTx,
  { productId, batchId, delta, reason }: { productId: string; batchId: string | null; delta: number; reason: string },
): Promise<Place> {
  const stock = await readProductStock(tx, productId);
  if (stock.isDeleted) throw new UserError(`${stock.name} has been deleted.`);
  if (delta > 0 && !stock.isStocked) throw new UserError(`${stock.name} keeps no stock.`);
  const inLots = stock.lots.length > 0;
  // As with returned goods: a product that has stopped tracking lots gets no stock in them.
  const place = stock.tracksBatches || (inLots && delta < 0) ? batchId : null;
  // What a count found in lots, some of which may have been sold since. Those lots may only be approved after it.
  if (reason === COUNT_REASON && batchId === null && delta < 0) return { batchId, oversold: 0 };
  if (reason === COUNT_REASON && batchId === null && inLots && delta > beyondStock(stock) + QTY_TOLERANCE) {
    throw new UserError('Stock has changed since this count. Reject it and count again.');
  }
  const isCount = reason === COUNT_REASON && place !== null;
  const oversold = isCount ? Math.max(0, Math.min(-delta, beyondStock(stock))) : 0;
  const change = roundQty(delta + oversold);
  if (change < 0 && stock.onHand + change < -QTY_TOLERANCE) throw new UserError('That would take stock below zero.');
  if (batchId === null && inLots && -delta > outsideLots(stock) + QTY_TOLERANCE) {
    throw new UserError('That stock is held in lots — pick the lot to reduce.');
  }
  return { batchId: place, oversold };
}

async function decide(
  tx: AppDbTx,
  id: string,
  decision: { status: string; decider: SessionUser; at: string; reviewNotes: string | null },
): Promise<void> {
  const { status, decider, at, reviewNotes } = decision;
  const changes = { status, decided_by: decider.id, decided_at: at, review_notes: reviewNotes };
  await saveRow(tx, 'stock_adjustments', id, changes);
}
