import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow, saveRow } from '@/devicedb/rows';
import { assertCan, staffCan } from '@/localapi/core/guards';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { UserError } from '@/localapi/core/UserError';
import { roundQty } from '@/rules/roundQty';

import { disposeTx, QTY_TOLERANCE } from './movements';
import { findPending, listRequests, type AskedChange, type RequestFilter, type StockRequest } from './stockRequests';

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
  const { product_id: productId, batch_id: batchId, qty, reason } = await findPending<DisposalRow>(tx, 'disposal', id);
  const at = new Date().toISOString();
  const reference = { referenceType: 'batch_disposal', referenceId: id, note: `Disposal · ${reason}` };
  await disposeTx(tx, { productId, batchId, qty, ...reference, at });
  await decide(tx, id, 'approved', decider, at);
}

export async function declineDisposalTx(tx: AppDbTx, id: string, decider: SessionUser): Promise<void> {
  assertCan(decider, 'inventory.approve_disposal', 'Only a manager can decline disposals.');
  await findPending(tx, 'disposal', id);
  await decide(tx, id, 'declined', decider, new Date().toISOString());
}

interface AskedDisposal extends AskedChange {
  batchId: string;
  expiryDate: string | null;
  qty: number;
}

export function listDisposals(db: AppDbTx, filter?: RequestFilter): Promise<AskedDisposal[]> {
  return listRequests<AskedDisposal>(db, 'disposal', 'batch_id AS batchId, expiry_date AS expiryDate, qty', filter);
}

async function decide(tx: AppDbTx, id: string, status: string, decider: SessionUser, at: string): Promise<void> {
  await saveRow(tx, 'batch_disposals', id, { status, decided_by: decider.id, decided_at: at });
}
