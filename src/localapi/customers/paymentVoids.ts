import type { AppDbTx } from '@/devicedb/AppDb';
import { saveRow } from '@/devicedb/rows';
import { UserError } from '@/localapi/core/UserError';

import { postEntryTx } from './arLedger';

/** Takes a payment back from the orders that it paid, and charges the account again. */
export async function voidPaymentTx(tx: AppDbTx, id: string, reason: string): Promise<void> {
  const [payment] = await tx.all<{
    payment_no: string | null;
    customer_id: string;
    amount: number;
    status: string;
    note: string | null;
  }>('SELECT payment_no, customer_id, amount, status, note FROM payments WHERE id = ?', [id]);
  if (!payment) throw new UserError('Payment not found.');
  if (payment.status === 'void') throw new UserError('Already void.');
  await tx.run(
    `UPDATE orders SET amount_paid = max(0, amount_paid - taken.amount)
    FROM (SELECT order_id, sum(amount) AS amount FROM payment_allocations WHERE payment_id = ? GROUP BY order_id) taken
    WHERE orders.id = order_id AND status <> 'cancelled'`,
    [id],
  );
  await saveRow(tx, 'payments', id, {
    status: 'void',
    note: [payment.note, `void: ${reason}`].filter(Boolean).join(' · '),
  });
  await postEntryTx(tx, {
    customerId: payment.customer_id,
    entryType: 'reversal',
    debit: payment.amount,
    referenceType: 'payment',
    referenceId: id,
    note: `Void ${payment.payment_no ?? 'payment'}`,
  });
}
