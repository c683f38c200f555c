import type { AppDbTx } from '@/devicedb/AppDb';
import { postEntryTx } from '@/localapi/customers/arLedger';
import { issueCreditNoteTx, type CreditNoteIssue } from '@/localapi/customers/creditNotes';
import { DAY, phDayKey } from '@/rules/businessTime';

/** What code can say of a return, but no request. */
export interface ReturnTerms {
  /** How long a credit note that is asked for can be used: for ever, if this is left out. */
  creditNoteValidDays?: number;
  /** Now, if it is left out. */
  at?: string;
}

export interface MadeReturn {
  id: string;
  returnNo: string | null;
  /** In centavos. */
  refundAmount: number;
  /** Of the credit note that the customer got for it, if any. */
  creditNoteId: string | null;
}

/** What a return gives back to a customer, in centavos. */
export interface Refund extends ReturnTerms {
  source: NonNullable<CreditNoteIssue['source']>;
  customerId: string;
  amount: number;
  note: string;
  userId: string;
  at: string;
}

/** Gives it as a credit note, whose id is the result. */
export async function creditRefundTx(tx: AppDbTx, refund: Refund): Promise<string> {
  const { userId: issuedBy, creditNoteValidDays: days, ...issue } = refund;
  const expiresAt = days === undefined ? null : phDayKey(Date.parse(refund.at) + days * DAY);
  return issueCreditNoteTx(tx, { ...issue, reason: 'goods_returned', expiresAt, issuedBy });
}

/** Puts it on the customer's account. */
export async function postRefundTx(
  tx: AppDbTx,
  { source, customerId, note, at }: Refund,
  entry: Pick<Parameters<typeof postEntryTx>[1], 'entryType' | 'debit' | 'credit'>,
): Promise<void> {
  const reference = { referenceType: source.type, referenceId: source.id, note, transactionDate: at };
  await postEntryTx(tx, { customerId, ...reference, ...entry });
}
