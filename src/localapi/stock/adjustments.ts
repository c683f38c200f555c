import type { AppDbTx } from '@/devicedb/AppDb';
import { assertCan, staffCan } from '@/localapi/core/guards';
import { nextRefTx } from '@/localapi/core/sequences';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { UserError } from '@/localapi/core/UserError';
import { newId } from '@/rules/newId';

import { outsideLots, readProductStock, type ProductStock } from './lots';
import { adjustTx, QTY_TOLERANCE } from './movements';

/** A request that its maker may decide is applied at once. */
export interface StockRequest {
  id: string;
  status: 'pending' | 'approved';
}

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
    productId: string;
    delta: number;
    reason: string;
    note: string;
    batchId: string | null;
    actor: SessionUser;
  },
): Promise<StockRequest> {
  const { productId, delta, reason, note, batchId, actor } = adjustment;
  assertCan(actor, 'inventory.adjust', 'You can’t adjust stock.');
  const isApproved = staffCan(actor, 'inventory.approve_adjustment');
  // Before the first write: other requests read what is not yet final.
  if (isApproved) assertCovered(await readProductStock(tx, productId), batchId, delta);

  const id = newId();
  const adjustmentNo = await nextRefTx(tx, 'ADJ');
  await tx.run(
    `INSERT INTO stock_adjustments (
      id, adjustment_no, product_id, batch_id, delta, reason, note, requested_by, created_at
    ) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
    [id, adjustmentNo, productId, batchId, delta, reason, note, actor.id, new Date().toISOString()],
  );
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
  const adjustment = await findPending(tx, id);
  const { product_id: productId, batch_id: batchId, delta, adjustment_no, reason, note } = adjustment;
  assertCovered(await readProductStock(tx, productId), batchId, delta);
  const at = new Date().toISOString();
  await adjustTx(tx, {
    productId,
    batchId,
    delta,
    referenceType: 'stock_adjustment',
    referenceId: id,
    note: [adjustment_no, reason, note].filter(Boolean).join(' · '),
    at,
  });
  await decide(tx, id, { status: 'approved', decider, at, reviewNotes });
}

export async function rejectAdjustmentTx(
  tx: AppDbTx,
  id: string,
  decider: SessionUser,
  reviewNotes: string,
): Promise<void> {
  assertCan(decider, 'inventory.approve_adjustment', 'Only a manager can reject stock adjustments.');
  await findPending(tx, id);
  await decide(tx, id, { status: 'rejected', decider, at: new Date().toISOString(), reviewNotes });
}

function assertCovered(stock: ProductStock, batchId: string | null, delta: number): void {
  if (stock.onHand + delta < -QTY_TOLERANCE) throw new UserError('That would take stock below zero.');
  if (batchId === null && stock.lots.length > 0 && -delta > outsideLots(stock) + QTY_TOLERANCE) {
    throw new UserError('That stock is held in lots — pick the lot to reduce.');
  }
}

async function findPending(tx: AppDbTx, id: string): Promise<AdjustmentRow> {
  const [adjustment] = await tx.all<AdjustmentRow>(
    'SELECT adjustment_no, product_id, batch_id, delta, reason, note, status FROM stock_adjustments WHERE id = ?',
    [id],
  );
  if (!adjustment) throw new UserError('Adjustment not found.');
  if (adjustment.status !== 'pending') throw new UserError(`Already ${adjustment.status}.`);
  return adjustment;
}

async function decide(
  tx: AppDbTx,
  id: string,
  decision: { status: string; decider: SessionUser; at: string; reviewNotes: string | null },
): Promise<void> {
  const { status, decider, at, reviewNotes } = decision;
  await tx.run(
    'UPDATE stock_adjustments SET status = ?, decided_by = ?, decided_at = ?, review_notes = ? WHERE id = ?',
    [status, decider.id, at, reviewNotes, id],
  );
}
