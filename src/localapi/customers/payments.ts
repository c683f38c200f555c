import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow } from '@/devicedb/rows';
import { assertCan, type Actor } from '@/localapi/core/guards';
import { getOpenShiftId } from '@/localapi/core/openShift';
import { trimmed } from '@/localapi/core/params';
import { nextRefTx } from '@/localapi/core/sequences';
import { UserError } from '@/localapi/core/UserError';
import type { Centavos } from '@/rules/money';
import { newId } from '@/rules/newId';
import { PERMISSIONS } from '@/rules/permissions';

import { postEntryTx } from './arLedger';
import { listOpenOrders, type OpenOrder } from './orderAccount';

/** A payment method with its current name and type. */
export interface TenderMethod {
  type: string;
  id: string | null;
  name: string | null;
}

/** The columns that store how a payment was made. */
export interface TenderDetails {
  /** Cash given back. */
  change_amount: Centavos;
  check_no: string | null;
  check_bank: string | null;
  check_date: string | null;
  account_name: string | null;
  account_number: string | null;
  signature: string | null;
}

export interface Collection {
  /** The id of the new payment, for requests that may be repeated. */
  id?: string;
  customerId: string;
  /** The credited amount, without the change. */
  amount: Centavos;
  method: TenderMethod;
  referenceNo?: string | null;
  note?: string | null;
  /** Pays these orders in the given order. If there are none, those that were due first. */
  orderIds?: readonly string[];
  receivedBy: string | null;
  /** The current time by default. */
  at?: string;
  details?: TenderDetails;
}

export interface CollectionResult {
  paymentId: string;
  paymentNo: string;
  allocations: Allocation[];
  /** The part that no order needed: it stays on the account as credit. */
  unallocated: Centavos;
}

interface Allocation {
  orderId: string;
  amount: Centavos;
}

/** For callers in the code. Requests check the permission themselves. */
export async function collectPayment(
  db: AppDb,
  { actor, ...collection }: Omit<Collection, 'receivedBy'> & { actor: Actor },
): Promise<CollectionResult> {
  assertCan(actor, PERMISSIONS.arCollect, 'You can’t collect payments.');
  return inTransaction(db, (tx) => collectPaymentTx(tx, { ...collection, receivedBy: actor.id }));
}

/** Records money from a customer, distributes it over open orders, and credits all of it to the account. */
export async function collectPaymentTx(tx: AppDbTx, collection: Collection): Promise<CollectionResult> {
  const { id: paymentId = newId(), customerId, amount, method } = collection;
  const [referenceNo, note] = [trimmed(collection.referenceNo), trimmed(collection.note)];
  const { orderIds = [], at = new Date().toISOString(), details } = collection;
  if (!(amount > 0)) throw new UserError('Enter an amount above zero.');
  const [customers, openOrders, shiftId] = await Promise.all([
    tx.all('SELECT id FROM customers WHERE id = ?', [customerId]),
    listOpenOrders(tx, customerId),
    getOpenShiftId(tx),
  ]);
  if (customers.length === 0) throw new UserError('Customer not found.');
  if (!orderIds.every((id) => openOrders.some((order) => order.id === id))) {
    throw new UserError('One of the chosen orders is not open.');
  }
  const paymentNo = await nextRefTx(tx, 'PAY');
  await insertRow(tx, 'payments', {
    id: paymentId,
    payment_no: paymentNo,
    customer_id: customerId,
    amount,
    method: method.type,
    payment_method_id: method.id,
    method_name: method.name,
    reference_no: referenceNo,
    shift_id: shiftId,
    note,
    received_by: collection.receivedBy,
    paid_at: at,
    created_at: new Date().toISOString(),
    ...details,
  });
  const { allocations, unallocated } = allocatePayment(amount, openOrders, orderIds);
  for (const allocation of allocations) {
    const { orderId } = allocation;
    await insertRow(tx, 'payment_allocations', {
      id: newId(),
      payment_id: paymentId,
      order_id: orderId,
      amount: allocation.amount,
    });
    await tx.run('UPDATE orders SET amount_paid = amount_paid + ? WHERE id = ?', [allocation.amount, orderId]);
  }
  await postEntryTx(tx, {
    customerId,
    entryType: 'payment',
    credit: amount,
    referenceType: 'payment',
    referenceId: paymentId,
    note: [paymentNo, method.name, referenceNo].filter(Boolean).join(' · '),
    transactionDate: at,
  });
  return { paymentId, paymentNo, allocations, unallocated };
}

/** Pays the chosen orders one after the other, or all of them in the order of the list. */
export function allocatePayment(
  amount: number,
  openOrders: readonly Pick<OpenOrder, 'id' | 'balance'>[],
  chosen: readonly string[] = [],
): Pick<CollectionResult, 'allocations' | 'unallocated'> {
  const walk =
    chosen.length === 0
      ? openOrders
      : [...new Set(chosen)].flatMap((id) => openOrders.filter((order) => order.id === id));
  let unallocated = amount;
  const allocations: Allocation[] = [];
  for (const { id, balance } of walk) {
    const taken = Math.min(unallocated, balance);
    if (taken <= 0) continue;
    allocations.push({ orderId: id, amount: taken });
    unallocated -= taken;
  }
  return { allocations, unallocated };
}
