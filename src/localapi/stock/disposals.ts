import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow, saveRow } from '@/devicedb/rows';
import { assertCan, staffCan } from '@/localapi/core/guards';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { UserError } from '@/localapi/core/UserError';
import { roundQty } from '@/rules/roundQty';

import type { RequestFilter, StockRequest } from './adjustments';
import { disposeTx, QTY_TOLERANCE } from './movements';

interface DisposalRow {
  product_id: string;
  batch_id: string;
  qty: number;
  reason: string;
  status: string;
}

/** Why a lot may be written off. */
export type DisposalReason = 'expired' | 'damaged' | 'recalled' | 'other';

/** A repeated request is answered with its disposal. */
export async function requestDisposalTx(
  tx: AppDbTx,
  disposal: { id: string; batchId: string; qty: number; reason: DisposalReason; note: string; actor: SessionUser },
): Promise<StockRequest> {
  const { id, batchId, qty, reason, note, actor } = disposal;
  assertCan(actor, 'inventory.dispose', 'You can’t dispose stock.');
  const [earlier] = await tx.all<StockRequest>('SELECT id, status FROM batch_disposals WHERE id = ?', [id]);
  if (earlier) return earlier;
  const [lot] = await tx.all<{ product_id: string; qty_remaining: number }>(
    'SELECT product_id, qty_remaining FROM product_batches WHERE id = ?',
    [batchId],
  );
  if (!lot) throw new UserError('Lot not found.');
  if (qty > lot.qty_remaining + QTY_TOLERANCE) {
    throw new UserError(`Only ${roundQty(lot.qty_remaining)} left in that lot.`);
  }

  await insertRow(tx, 'batch_disposals', {
    id,
    batch_id: batchId,
    product_id: lot.product_id,
    qty,
    reason,
    note: note || null,
    requested_by: actor.id,
    created_at: new Date().toISOString(),
  });
  if (!staffCan(actor, 'inventory.approve_disposal')) return { id, status: 'pending' };
  await approveDisposalTx(tx, id, actor);
  return { id, status: 'approved' };
}

export async function approveDisposalTx(tx: AppDbTx, id: string, decider: SessionUser): Promise<void> {
  assertCan(decider, 'inventory.approve_disposal', 'Only a manager can approve disposals.');
  const { product_id: productId, batch_id: batchId, qty, reason } = await findPending(tx, id);
  const at = new Date().toISOString();
  const reference = { referenceType: 'batch_disposal', referenceId: id, note: `Disposal · ${reason}` };
  await disposeTx(tx, { productId, batchId, qty, ...reference, at });
  await decide(tx, id, 'approved', decider, at);
}

export async function declineDisposalTx(tx: AppDbTx, id: string, decider: SessionUser): Promise<void> {
  assertCan(decider, 'inventory.approve_disposal', 'Only a manager can decline disposals.');
  await findPending(tx, id);
  await decide(tx, id, 'declined', decider, new Date().toISOString());
}

/** A lot, or part of it, as it was asked to be written off. */
export interface AskedDisposal {
  id: string;
  batchId: string;
  productId: string;
  productName: string;
  lotNo: string;
  expiryDate: string | null;
  qty: number;
  reason: string;
  note: string | null;
  status: string;
  requestedByName: string | null;
  createdAt: string;
}

/** Newest first. */
export async function listDisposals(
  db: AppDbTx,
  { status = null, limit = 100 }: RequestFilter = {},
): Promise<AskedDisposal[]> {
  return db.all(
    `SELECT asked.id, batch_id AS batchId, asked.product_id AS productId, products.name AS productName,
      lot_no AS lotNo, expiry_date AS expiryDate, qty, reason, note, status, users.name AS requestedByName,
      asked.created_at AS createdAt
    FROM batch_disposals asked
    JOIN products ON products.id = asked.product_id
    JOIN product_batches lots ON lots.id = batch_id
    LEFT JOIN users ON users.id = requested_by
    WHERE status = ifnull(?1, status)
    ORDER BY asked.created_at DESC, asked.rowid DESC LIMIT ?2`,
    [status, limit],
  );
}

async function findPending(tx: AppDbTx, id: string): Promise<DisposalRow> {
  const [disposal] = await tx.all<DisposalRow>(
    'SELECT product_id, batch_id, qty, reason, status FROM batch_disposals WHERE id = ?',
    [id],
  );
  if (!disposal) throw new UserError('Disposal not found.');
  if (disposal.status !== 'pending') throw new UserError(`Already ${disposal.status}.`);
  return disposal;
}

async function decide(tx: AppDbTx, id: string, status: string, decider: SessionUser, at: string): Promise<void> {
  await saveRow(tx, 'batch_disposals', id, { status, decided_by: decider.id, decided_at: at });
}
