import type { AppDbTx } from '@/devicedb/AppDb';
import type { SqlValue } from '@/platform/database/driver';
import type { ArLedgerEntry } from '@/rules/records/CreditAccount';
import { type Centavos, pesos } from '@/rules/money';

/** A ledger entry with the document behind it. */
export interface LedgerEntry {
  id: string;
  entry_no: string | null;
  entry_type: string;
  transaction_date: string;
  note: string | null;
  debit: Centavos;
  credit: Centavos;
  /** The balance after this entry in the order of the dates, which can differ from the order of posting. */
  balance: Centavos;
  reference_type: string | null;
  reference_no: string | null;
  is_void: number;
  is_reversed: number;
}

const REFERENCE_NO = `CASE reference_type
  WHEN 'order' THEN (SELECT order_no FROM orders WHERE id = reference_id)
  WHEN 'order_legacy' THEN (SELECT order_no FROM orders WHERE id = reference_id)
  WHEN 'payment' THEN (SELECT payment_no FROM payments WHERE id = reference_id)
  WHEN 'credit_note' THEN (SELECT cn_no FROM credit_notes WHERE id = reference_id)
  WHEN 'order_return' THEN (SELECT return_no FROM order_returns WHERE id = reference_id)
  WHEN 'ledger_entry' THEN (SELECT entry_no FROM customer_ar_ledger WHERE id = listed.reference_id)
END`;

/**
 * A customer's entries, oldest first. `which` is SQL that filters, sorts or limits them; details are only looked up for
 * those that remain.
 */
export async function listEntries(
  db: AppDbTx,
  customerId: string,
  which: string,
  params: readonly SqlValue[] = [],
): Promise<LedgerEntry[]> {
  return db.all(
    `SELECT id, entry_no, entry_type, transaction_date, note, debit, credit, balance, reference_type, is_void,
      ${REFERENCE_NO} AS reference_no,
      EXISTS (
        SELECT 1 FROM customer_ar_ledger WHERE reference_type = 'ledger_entry' AND reference_id = listed.id
      ) AS is_reversed
    FROM (
      SELECT * FROM (
        SELECT *, rowid AS position,
          sum(debit - credit) OVER (ORDER BY transaction_date, created_at, rowid ROWS UNBOUNDED PRECEDING) AS balance
        FROM customer_ar_ledger WHERE customer_id = ?
      )
      ${which}
    ) AS listed
    ORDER BY transaction_date, created_at, position`,
    [customerId, ...params],
  );
}

export function entryRecord(entry: LedgerEntry): ArLedgerEntry {
  const isVoid = entry.is_void === 1 || entry.is_reversed === 1;
  return {
    id: entry.id,
    entry_no: entry.entry_no,
    entry_type: entry.entry_type,
    transaction_date: entry.transaction_date,
    description: entry.note,
    reference_no: entry.reference_no,
    debit_amount: pesos(entry.debit),
    credit_amount: pesos(entry.credit),
    running_balance: pesos(entry.balance),
    is_void: isVoid,
    can_reverse: !isVoid && isManualEntry(entry),
  };
}

/** Documents are voided instead, which also corrects their entries. */
export function isManualEntry({ entry_type: type, reference_type: reference }: LedgerEntry): boolean {
  return (type === 'adjustment' || type === 'opening_balance') && (!reference || reference === 'adjustment');
}
