import { requirePermission } from '@/localapi/core/guards';
import { trimmed } from '@/localapi/core/params';
import { readDay } from '@/localapi/core/readDay';
import { invalid, ok } from '@/localapi/core/replies';
import { requestId } from '@/localapi/core/requestId';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { pesos } from '@/rules/money';
import { PERMISSIONS } from '@/rules/permissions';
import type { CustomerCreditNotes } from '@/rules/records/CreditNoteRecord';

import { creditNoteRecord, creditNotesOf, isUsable } from './creditNoteRecords';
import { applyCreditNoteTx, issueCreditNoteTx, voidCreditNoteTx } from './creditNotes';
import { findCustomer, loadCustomer } from './customers';
import { findOrder } from './orderAccount';
import { readAmount } from './tender';

export function registerCreditNotes(router: Router): void {
  router.get('/customers/:id/credit-notes', listOfCustomer);
  router.get('/pos/customers/:id/applicable-credits', (context) => listUsable(context, context.params.id));
  router.get('/orders/:id/applicable-credits', async (context) => {
    const order = await findOrder(context.db, context.params.id);
    return listUsable(context, order.customer_id);
  });
  router.post('/credit-notes', issue);
  router.post('/credit-notes/:id/apply', apply);
  router.post('/credit-notes/:id/void', voidNote);
}

async function listOfCustomer(context: RouteContext): Promise<CustomerCreditNotes> {
  requirePermission(context, 'credit_notes.view');
  const { id } = await findCustomer(context.db, context.params.id);
  const notes = await creditNotesOf(context.db, id);
  const available = notes.reduce((sum, note) => sum + (isUsable(note) ? note.remaining : 0), 0);
  return { data: notes.map(creditNoteRecord), summary: { total_available: pesos(available) } };
}

/** The notes that can pay an order today, oldest first. */
async function listUsable(context: RouteContext, customerId = '') {
  requirePermission(context, 'credit_notes.view');
  const notes = await creditNotesOf(context.db, customerId);
  return { data: notes.filter(isUsable).reverse().map(creditNoteRecord) };
}

/** A repeated request is answered with its note. */
async function issue(context: RouteContext) {
  const user = requirePermission(context, PERMISSIONS.creditNotesManage);
  const { body, db } = context;
  const id = await requestId(context);
  await db.transaction(async (tx) => {
    if ((await tx.all('SELECT 1 FROM credit_notes WHERE id = ?', [id])).length > 0) return;
    const customer = await loadCustomer(tx, trimmed(body.customer_id) ?? '');
    const customerId = customer?.id ?? invalid('customer_id', 'Pick a customer.');
    const amount = readAmount('amount', body.amount);
    if (amount <= 0) invalid('amount', 'Enter an amount above zero.');
    const reason = trimmed(body.reason) ?? invalid('reason', 'Pick a reason.');
    const expiresAt = readDay('expiry_date', body.expiry_date ?? null);
    const at = new Date().toISOString();
    const note = trimmed(body.notes);
    await issueCreditNoteTx(tx, { id, customerId, amount, reason, expiresAt, note, issuedBy: user.id, at });
  });
  return ok({ id }, 201);
}

/** A repeated request changes nothing. */
async function apply(context: RouteContext) {
  requirePermission(context, PERMISSIONS.creditNotesApply);
  const { body, db, params } = context;
  const id = await requestId(context);
  await db.transaction(async (tx) => {
    if ((await tx.all('SELECT 1 FROM credit_applications WHERE id = ?', [id])).length > 0) return;
    const amount = readAmount('amount', body.amount);
    const at = new Date().toISOString();
    await applyCreditNoteTx(tx, {
      id,
      creditNoteId: params.id ?? '',
      orderId: trimmed(body.order_id) ?? '',
      amount,
      at,
    });
  });
  return { message: 'Credit note applied.' };
}

async function voidNote(context: RouteContext) {
  requirePermission(context, PERMISSIONS.creditNotesVoid);
  const { body, db, params } = context;
  const reason = trimmed(body.void_reason) ?? invalid('void_reason', 'Give a reason for voiding this credit note.');
  await db.transaction((tx) => voidCreditNoteTx(tx, params.id ?? '', reason));
  return { message: 'Credit note voided.' };
}
