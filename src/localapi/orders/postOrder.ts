import type { AppDbTx } from '@/devicedb/AppDb';
import { postChargeTx } from '@/localapi/customers/arLedger';
import { awardPointsTx } from '@/localapi/customers/loyalty';
import { dispensePicksTx, type PickedGoods } from '@/localapi/stock/allocation';

/**
 * Completes an order that was just written or confirmed: takes its goods out of stock, charges it and awards its
 * points.
 */
export async function postOrderTx(
  tx: AppDbTx,
  order: {
    id: string;
    orderNo: string | null;
    customerId: string;
    terms: string;
    total: number;
    picks: readonly PickedGoods[];
    userId: string | null;
    at: string;
  },
): Promise<void> {
  const { id, orderNo, customerId, terms, total, picks, userId, at } = order;
  const reference = { referenceType: 'order', referenceId: id, note: orderNo } as const;
  await dispensePicksTx(tx, picks, { ...reference, at });
  await forgetUntakenLots(tx, id, picks);
  await postChargeTx(tx, { ...reference, customerId, amount: total, paymentTerms: terms, transactionDate: at });
  const points = { source: 'order', referenceId: id, docNo: orderNo, userId, at } as const;
  await awardPointsTx(tx, { ...points, customerId, totalCentavos: total });
}

/** A chosen lot that could no longer be sold was replaced by others. */
async function forgetUntakenLots(tx: AppDbTx, orderId: string, picks: readonly PickedGoods[]): Promise<void> {
  const taken = picks.flatMap(({ batchId }) => batchId ?? []);
  await tx.run(
    `UPDATE order_items SET batch_id = NULL
    WHERE order_id = ? AND batch_id NOT IN (SELECT value FROM json_each(?))`,
    [orderId, JSON.stringify(taken)],
  );
}
