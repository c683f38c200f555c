import type { AppDbTx } from '@/devicedb/AppDb';
import { allowsOversell } from '@/devicedb/tenant';
import { postChargeTx } from '@/localapi/customers/arLedger';
import { awardPointsTx } from '@/localapi/customers/loyalty';
import { dispenseForDocumentTx } from '@/localapi/stock/allocation';
import { readReservations } from '@/localapi/stock/availability';
import { baseQuantity } from '@/rules/baseQuantity';

/** A line whose product is kept in stock. */
export interface OrderedGoods {
  productId: string;
  /** In packs of this size. */
  quantity: number;
  packSize: number;
}

/** Sells an order that has just left the drafts, or never was one: takes its goods, charges it and gives its points. */
export async function postOrderTx(
  tx: AppDbTx,
  order: {
    id: string;
    orderNo: string | null;
    customerId: string;
    terms: string;
    total: number;
    goods: readonly OrderedGoods[];
    userId: string | null;
    at: string;
  },
): Promise<void> {
  const { id, orderNo, customerId, terms, total, goods, userId, at } = order;
  const [allowOversell, reservations] = await Promise.all([allowsOversell(tx), readReservations(tx)]);
  const reference = { referenceType: 'order', referenceId: id, note: orderNo } as const;
  for (const { productId, quantity, packSize } of goods) {
    const baseQty = baseQuantity(quantity, packSize);
    await dispenseForDocumentTx(tx, { productId, baseQty, ...reference, allowOversell, at, reservations });
  }
  await postChargeTx(tx, { ...reference, customerId, amount: total, paymentTerms: terms, transactionDate: at });
  const points = { source: 'order', referenceId: id, docNo: orderNo, userId, at } as const;
  await awardPointsTx(tx, { ...points, customerId, totalCentavos: total });
}
