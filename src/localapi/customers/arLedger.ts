import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow, saveRow } from '@/devicedb/rows';
import { assertSafe } from '@/localapi/core/assertSafe';
import { nextRefTx } from '@/localapi/core/sequences';
import { daysLater } from '@/rules/businessTime';
import type { Centavos } from '@/rules/money';
import { newId } from '@/rules/newId';

type EntryType = 'charge' | 'payment' | 'credit_note' | 'adjustment' | 'reversal' | 'opening_balance';

interface Posting {
  id?: string;
  customerId: string;
  entryType: EntryType;
  /** The amount that raises the balance. An entry only uses one of the two sides. */
  debit?: Centavos;
  credit?: Centavos;
  referenceType?: string | null;
  referenceId?: string | null;
  note?: string | null;
  /** When it happened in the business; now if left out. */
  transactionDate?: string;
  dueDate?: string | null;
}

interface Payment extends Omit<Posting, 'entryType' | 'debit' | 'credit' | 'dueDate'> {
  amount: Centavos;
}

interface Charge extends Payment {
  paymentTerms?: string;
}

/** The only way to change a customer's balance. Entries are never changed: a correction is a new entry. */
export async function postEntryTx(tx: AppDbTx, posting: Posting): Promise<number> {
  const { customerId, entryType, debit = 0, credit = 0, referenceType = null, referenceId = null } = posting;
  const now = new Date().toISOString();
  const [customer] = await tx.all<{ current_balance: Centavos }>('SELECT current_balance FROM customers WHERE id = ?', [
    customerId,
  ]);
  const balance = (customer?.current_balance ?? 0) + debit - credit;
  assertSafe('amount', balance);
  const entryNo = await nextRefTx(tx, 'ARL');
  await Promise.all([
    insertRow(tx, 'customer_ar_ledger', {
      id: posting.id ?? newId(),
      customer_id: customerId,
      entry_type: entryType,
      entry_no: entryNo,
      debit,
      credit,
      running_balance: balance,
      reference_type: referenceType,
      reference_id: referenceId,
      note: posting.note ?? null,
      transaction_date: posting.transactionDate ?? now,
      due_date: posting.dueDate ?? null,
      created_at: now,
    }),
    saveRow(tx, 'customers', customerId, { current_balance: balance, updated_at: now }),
  ]);
  return balance;
}

/** A sale or an order on account. It is due according to the customer's terms. */
export async function postChargeTx(
  tx: AppDbTx,
  { amount, paymentTerms = 'cod', transactionDate = new Date().toISOString(), ...posting }: Charge,
): Promise<number> {
  const dueDate = dueDateFor(paymentTerms, transactionDate);
  return postEntryTx(tx, { ...posting, entryType: 'charge', debit: amount, transactionDate, dueDate });
}

/** Records a payment that is not allocated to any order. */
export async function postPaymentTx(tx: AppDbTx, { amount, ...posting }: Payment): Promise<number> {
  return postEntryTx(tx, { ...posting, entryType: 'payment', credit: amount });
}

export function postCharge(db: AppDb, charge: Charge): Promise<number> {
  return inTransaction(db, (tx) => postChargeTx(tx, charge));
}

export function postPayment(db: AppDb, payment: Payment): Promise<number> {
  return inTransaction(db, (tx) => postPaymentTx(tx, payment));
}

/** "net_30" is due 30 days later; any other terms are due at once. */
export function dueDateFor(terms: string, instant: string): string {
  const days = Number(/^net_(\d+)$/.exec(terms)?.[1] ?? 0);
  return daysLater(instant, days);
}
