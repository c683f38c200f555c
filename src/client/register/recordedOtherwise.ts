import { peso } from '@/rules/fmt';
import type { PosTransaction, PosTransactionPayment } from '@/rules/records/PosTransaction';
import { num, record, rows, text } from '@/rules/wire';

import type { PosSaleRequest } from './sales';

/**
 * If an answer was lost, a sale may have been recorded as it was first sent, before it was paid again offline.
 * Describes how the recorded sale differs from the receipt, or is null.
 */
export function recordedOtherwise(total: number, sent: PosSaleRequest, recorded: PosTransaction): string | null {
  const methods = new Set(sent.payments.map((payment) => payment.payment_method_id));
  const payments = rows<PosTransactionPayment>(recorded.payments).map(({ amount, payment_method }) => ({
    amount,
    method: record(payment_method),
  }));
  const recordedTotal = num(recorded.total_amount);
  const isPaidAlike = payments.every(({ method }) => methods.has(text(method.id)));
  if (isPaidAlike && Math.abs(recordedTotal - total) < 0.005) return null;
  const paid = payments.map(({ amount, method }) => `${text(method.name)} ${peso(num(amount))}`);
  return `Already recorded as ${recorded.transaction_no} for ${peso(recordedTotal)}, paid with ${paid.join(', ')}.`;
}
