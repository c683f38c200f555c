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
  await postChargeTx(tx, { ...reference, customerId, amount: total, paymentTerms: terms, transactionDate: at });
  const points = { source: 'order', referenceId: id, docNo: orderNo, userId, at } as const;
  await awardPointsTx(tx, { ...points, customerId, totalCentavos: total });
}
