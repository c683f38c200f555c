import type { AppDbTx } from '@/devicedb/AppDb';
import { allowsOversell } from '@/devicedb/tenant';
import { postChargeTx } from '@/localapi/customers/arLedger';
import { awardPointsTx } from '@/localapi/customers/loyalty';
import { dispensePicksTx, pickGoods, type PickedGoods } from '@/localapi/stock/allocation';
import { readReservations } from '@/localapi/stock/availability';
import { baseQuantity } from '@/rules/baseQuantity';

/** A line whose product is kept in stock. */
export interface OrderedGoods {
  productId: string;
  /** In packs of this size. */
  quantity: number;
  packSize: number;
}

/** Finds the lots for an order's goods. Without that many, the order is refused before it is written. */
export async function pickOrder(
  tx: AppDbTx,
  orderId: string,
  goods: readonly OrderedGoods[],
  at: string,
): Promise<PickedGoods[]> {
  const [allowOversell, reservations] = await Promise.all([allowsOversell(tx), readReservations(tx, orderId)]);
  const lines = goods.map(({ productId, quantity, packSize }) => {
    return { productId, baseQty: baseQuantity(quantity, packSize) };
  });
  return pickGoods(tx, lines, { at, allowOversell, reservations });
}

/** Sells an order that has just been written, or confirmed: takes its goods, charges it and gives its points. */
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
