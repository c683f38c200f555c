import type { AppDbTx } from '@/devicedb/AppDb';
import { postEntryTx } from '@/localapi/customers/arLedger';
import { issueCreditNoteTx, type CreditNoteIssue } from '@/localapi/customers/creditNotes';
import { daysLater, phDayKey } from '@/rules/businessTime';
import type { Centavos } from '@/rules/money';

/** Options of a return that only code can set, never a request. */
export interface ReturnTerms {
  /** How many days a requested credit note can be used. Without it, the note never expires. */
  creditNoteValidDays?: number;
  /** The current time by default. */
  at?: string;
}

export interface MadeReturn {
  id: string;
  returnNo: string | null;
  refundAmount: Centavos;
  /** Null if no credit note was issued. */
  creditNoteId: string | null;
}

/** What a customer gets back for a return. */
export interface Refund extends ReturnTerms {
  source: NonNullable<CreditNoteIssue['source']>;
  customerId: string;
  amount: Centavos;
  note: string;
  userId: string;
  at: string;
}

/** Issues a credit note for the refund, and returns the id of the note. */
export async function creditRefundTx(tx: AppDbTx, refund: Refund): Promise<string> {
  const { userId: issuedBy, creditNoteValidDays: days, ...issue } = refund;
  const expiresAt = days === undefined ? null : phDayKey(daysLater(refund.at, days));
  return issueCreditNoteTx(tx, { ...issue, reason: 'goods_returned', expiresAt, issuedBy });
}

/** Posts an entry for the refund to the customer's account. */
export async function postRefundTx(
  tx: AppDbTx,
  { source, customerId, note, at }: Refund,
  entry: Pick<Parameters<typeof postEntryTx>[1], 'entryType' | 'debit' | 'credit'>,
): Promise<void> {
  const reference = { referenceType: source.type, referenceId: source.id, note, transactionDate: at };
  await postEntryTx(tx, { customerId, ...reference, ...entry });
}
