import type { AppDbTx } from '@/devicedb/AppDb';
import { givenFilters } from '@/localapi/core/givenFilters';
import { phDayKey } from '@/rules/businessTime';
import type { CreditNoteRecord } from '@/rules/records/CreditNoteRecord';
import { type Centavos, pesos } from '@/rules/money';

import { isExpiredOn, type CreditNoteRow } from './creditNotes';

/** A credit note with its state on a business day. */
interface ListedCreditNote {
  id: string;
  cnNo: string | null;
  customerId: string;
  amount: Centavos;
  remaining: Centavos;
  reason: string;
  issuedAt: string;
  expiresAt: string | null;
  status: CreditNoteRow['status'];
  /** Active, but past its expiry date. */
  expired: boolean;
  note: string | null;
}

interface CreditNoteFilter {
  customerId?: string;
  status?: CreditNoteRow['status'];
  today?: string;
  limit?: number;
}

/** Newest first, with the name of the customer. */
export function listCreditNotes(db: AppDbTx, filter: CreditNoteFilter = {}) {
  const name = ', (SELECT name FROM customers WHERE id = customer_id) AS customerName';
  return readNotes<ListedCreditNote & { customerName: string }>(db, filter, name);
}

/** All credit notes of a customer, newest first. */
export function creditNotesOf(db: AppDbTx, customerId: string): Promise<ListedCreditNote[]> {
  return readNotes<ListedCreditNote>(db, { customerId, limit: -1 });
}

async function readNotes<Note extends ListedCreditNote>(
  db: AppDbTx,
  { customerId, status, today = phDayKey(Date.now()), limit = 200 }: CreditNoteFilter,
  moreColumns = '',
): Promise<Note[]> {
  const { where, params } = givenFilters([
    ['customer_id = ?', customerId],
    ['status = ?', status],
  ]);
  const notes = await db.all<Note>(
    `SELECT id, cn_no AS cnNo, customer_id AS customerId, amount, remaining, reason, issued_at AS issuedAt,
      expires_at AS expiresAt, status, note${moreColumns}
    FROM credit_notes WHERE ${where} ORDER BY issued_at DESC, rowid DESC LIMIT ?`,
    [...params, limit],
  );
  for (const note of notes) note.expired = note.status === 'active' && isExpiredOn(note.expiresAt, today);
  return notes;
}

/** Whether the note can still be applied to an order. */
export function isUsable({ status, remaining, expired }: ListedCreditNote): boolean {
  return status === 'active' && remaining > 0 && !expired;
}

export function creditNoteRecord(note: ListedCreditNote): CreditNoteRecord {
  return {
    id: note.id,
    credit_note_no: note.cnNo,
    customer_id: note.customerId,
    status: wireStatus(note),
    reason: note.reason,
    issue_date: note.issuedAt,
    expiry_date: note.expiresAt,
    is_expired: note.expired,
    amount: pesos(note.amount),
    remaining_amount: pesos(note.remaining),
  };
}

function wireStatus({ status, expired, remaining, amount }: ListedCreditNote): CreditNoteRecord['status'] {
  if (status === 'used') return 'applied';
  if (status === 'void') return 'void';
  if (expired) return 'expired';
  return remaining < amount ? 'partially_applied' : 'active';
}
