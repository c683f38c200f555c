import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow, saveRow } from '@/devicedb/rows';
import { nextRefTx } from '@/localapi/core/sequences';
import { UserError } from '@/localapi/core/UserError';
import { phDayKey } from '@/rules/businessTime';
import type { Centavos } from '@/rules/money';
import { newId } from '@/rules/newId';

import { postEntryTx } from './arLedger';
import { isPostedOrder } from './orderAccount';

/** A row of `credit_notes`. */
export interface CreditNoteRow {
  id: string;
  cn_no: string | null;
  customer_id: string;
  amount: Centavos;
  /** The part that has not been applied to an order yet. */
  remaining: Centavos;
  reason: string;
  issued_at: string;
  /** The last business day on which it can be applied, or null. */
  expires_at: string | null;
  status: 'active' | 'used' | 'void';
}

export interface CreditNoteIssue {
  /** The id of the new note, for requests that may be repeated. */
  id?: string;
  customerId: string;
  amount: Centavos;
  reason: string;
  /** The return that it was issued for. */
  source?: { type: 'pos_return' | 'order_return'; id: string };
  expiresAt?: string | null;
  note: string | null;
  issuedBy: string | null;
  at: string;
}

/** Credits the customer's account at once, and returns the new note's id. */
export async function issueCreditNoteTx(tx: AppDbTx, issue: CreditNoteIssue): Promise<string> {
  const { id = newId(), customerId, amount, reason, source, expiresAt = null, note, issuedBy, at } = issue;
  if (!(amount > 0)) throw new UserError('Credit note amount must be above zero.');
  const number = await nextRefTx(tx, 'CN');
  await insertRow(tx, 'credit_notes', {
    id,
    cn_no: number,
    customer_id: customerId,
    amount,
    remaining: amount,
    reason,
    source_type: source?.type ?? null,
    source_id: source?.id ?? null,
    issued_at: at,
    expires_at: expiresAt,
    note,
    issued_by: issuedBy,
  });
  await postEntryTx(tx, {
    customerId,
    entryType: 'credit_note',
    credit: amount,
    referenceType: 'credit_note',
    referenceId: id,
    note: `${number} · ${reason}`,
    transactionDate: at,
  });
  return id;
}

export interface CreditApplication {
  /** The id of the application, for requests that may be repeated. */
  id?: string;
  creditNoteId: string;
  orderId: string;
  amount: Centavos;
  at: string;
}

/**
 * Pays an order with a note. The account was already credited when the note was issued, so the ledger stays the same.
 */
export async function applyCreditNoteTx(tx: AppDbTx, application: CreditApplication): Promise<void> {
  const { id = newId(), creditNoteId, orderId, amount, at } = application;
  const [[note], [order]] = await Promise.all([
    tx.all<CreditNoteRow>('SELECT * FROM credit_notes WHERE id = ?', [creditNoteId]),
    tx.all<{ customer_id: string; status: string; due: number }>(
      'SELECT customer_id, status, total_amount - amount_paid AS due FROM orders WHERE id = ?',
      [orderId],
    ),
  ]);
  if (!note) throw new UserError('Credit note not found.');
  if (!order) throw new UserError('Order not found.');
  if (note.status !== 'active') throw new UserError(`This credit note is ${note.status}.`);
  if (isExpiredOn(note.expires_at, phDayKey(at))) throw new UserError('This credit note has expired.');
  if (note.customer_id !== order.customer_id) {
    throw new UserError('That credit note belongs to a different customer.');
  }
  if (!isPostedOrder(order) || order.due <= 0) throw new UserError('That order is not open.');
  if (!(amount > 0)) throw new UserError('Enter an amount above zero.');
  if (amount > note.remaining) throw new UserError('That is more than the credit note has left.');
  if (amount > order.due) throw new UserError('That is more than the order still owes.');

  const remaining = note.remaining - amount;
  await insertRow(tx, 'credit_applications', {
    id,
    credit_note_id: creditNoteId,
    order_id: orderId,
    amount,
    applied_at: at,
  });
  await saveRow(tx, 'credit_notes', creditNoteId, { remaining, status: remaining === 0 ? 'used' : 'active' });
  await tx.run('UPDATE orders SET amount_paid = amount_paid + ? WHERE id = ?', [amount, orderId]);
}

/** Only notes of which no order has used anything. */
export async function voidCreditNoteTx(tx: AppDbTx, id: string, reason: string): Promise<void> {
  const [note] = await tx.all<CreditNoteRow>('SELECT * FROM credit_notes WHERE id = ?', [id]);
  if (!note) throw new UserError('Credit note not found.');
  if (note.status === 'void') throw new UserError('Already void.');
  if (note.remaining !== note.amount) throw new UserError('Part of this credit note was already used.');
  await saveRow(tx, 'credit_notes', id, { status: 'void', remaining: 0, void_reason: reason });
  await postEntryTx(tx, {
    customerId: note.customer_id,
    entryType: 'reversal',
    debit: note.amount,
    referenceType: 'credit_note',
    referenceId: id,
    note: `Void ${note.cn_no ?? 'credit note'}`,
  });
}

/** On its expiry day itself a note can still be used. */
export function isExpiredOn(expiresAt: string | null, day: string): boolean {
  return expiresAt !== null && expiresAt < day;
}
