import type { AppDbTx } from '@/devicedb/AppDb';
import type { CreditNoteRecord } from '@/rules/records/CreditNoteRecord';
import { pesos } from '@/rules/money';

import { isExpiredOn, type CreditNoteRow } from './creditNotes';

/** All notes of a customer, newest first. */
export async function listCreditNotes(db: AppDbTx, customerId: string): Promise<CreditNoteRow[]> {
  return db.all<CreditNoteRow>(
    `SELECT id, cn_no, customer_id, amount, remaining, reason, issued_at, expires_at, status FROM credit_notes
    WHERE customer_id = ? ORDER BY issued_at DESC, rowid DESC`,
    [customerId],
  );
}

/** Whether something of the note can still be applied on a business day. */
export function isUsableOn({ status, remaining, expires_at: expiresAt }: CreditNoteRow, day: string): boolean {
  return status === 'active' && remaining > 0 && !isExpiredOn(expiresAt, day);
}

export function creditNoteRecord(note: CreditNoteRow, today: string): CreditNoteRecord {
  return {
    id: note.id,
    credit_note_no: note.cn_no,
    customer_id: note.customer_id,
    status: wireStatus(note, today),
    reason: note.reason,
    issue_date: note.issued_at,
    expiry_date: note.expires_at,
    is_expired: note.status === 'active' && isExpiredOn(note.expires_at, today),
    amount: pesos(note.amount),
    remaining_amount: pesos(note.remaining),
  };
}

function wireStatus(note: CreditNoteRow, today: string): CreditNoteRecord['status'] {
  if (note.status === 'used') return 'applied';
  if (note.status === 'void') return 'void';
  if (isExpiredOn(note.expires_at, today)) return 'expired';
  return note.remaining < note.amount ? 'partially_applied' : 'active';
}
