import { recordOf } from '@/client/http/recordOf';
import type { PosTransaction, PosTransactionPayment } from '@/rules/records/PosTransaction';
import { num, record, rows, str, text, type Untrusted } from '@/rules/wire';

const AMOUNTS = [
  'subtotal',
  'discount_amount',
  'tax_amount',
  'total_amount',
  'change_given',
  'amount_tendered',
] as const satisfies (keyof PosTransaction)[];

/**
 * A sale as a backend answers it. A server leaves out what it doesn't know, may send amounts as texts and ids as
 * numbers, and has words of its own for what a sale has come to.
 */
export function readSale(reply: unknown): PosTransaction {
  const sale = recordOf<PosTransaction>(reply);
  if (!isSale(sale)) throw new Error('The reply holds no sale.');
  const status = text(sale.status).toLowerCase();
  const returned = text(sale.return_status).toLowerCase();
  return {
    ...sale,
    ...Object.fromEntries(AMOUNTS.map((name) => [name, num(sale[name])])),
    id: text(sale.id),
    cash_tendered: num(sale.cash_tendered ?? sale.amount_tendered),
    status: status === 'voided' || status === 'cancelled' ? 'voided' : 'completed',
    return_status: returned === 'partially_returned' || returned === 'fully_returned' ? returned : null,
    void_status: readVoidStatus(sale.void_status),
    payments: rows(sale.payments).map(readPayment),
  };
}

export function readVoidStatus(value: unknown): PosTransaction['void_status'] {
  const status = text(value).toLowerCase();
  return status === 'pending' || status === 'approved' || status === 'rejected' ? status : null;
}

function readPayment({ amount, reference_no: reference, payment_method: method }: Untrusted<PosTransactionPayment>) {
  const { id, name, type } = record(method);
  return {
    amount: num(amount),
    reference_no: str(reference),
    payment_method: { id: text(id), name: text(name) || 'Payment', type: text(type) },
  } satisfies PosTransactionPayment;
}

function isSale(reply: object): reply is PosTransaction {
  return 'id' in reply && 'total_amount' in reply;
}
