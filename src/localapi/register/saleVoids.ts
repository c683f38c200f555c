import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { saveRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { trimmed } from '@/localapi/core/params';
import { fail, invalid, notFound } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { UserError } from '@/localapi/core/UserError';
import { postEntryTx } from '@/localapi/customers/arLedger';
import { reversePointsTx } from '@/localapi/customers/loyalty';
import { findApprover, requireApprover } from '@/localapi/people/approvers';
import { isPin, secretText } from '@/localapi/people/secrets';
import { restockForReferenceTx } from '@/localapi/stock/allocation';
import type { JsonObject } from '@/rules/jsonObject';
import type { Centavos } from '@/rules/money';
import { isOwner, PERMISSIONS } from '@/rules/permissions';
import type { PosTransaction } from '@/rules/records/PosTransaction';

import { transactionJson } from './saleRecords';

/** What a void, and a request for one, depend on. */
interface SaleState {
  id: string;
  transaction_no: string;
  status: 'completed' | 'voided';
  void_status: 'pending' | 'approved' | 'rejected' | null;
  void_reason: string | null;
  void_requested_by: string | null;
  customer_id: string | null;
  amount_charged_to_account: Centavos;
  has_returns: number;
}

export function registerSaleVoids(router: Router): void {
  router.post('/pos/transactions/:id/void-request', requestVoid);
  router.post('/pos/transactions/:id/void-authorize-pin', authorizeVoid);
  router.patch('/pos/transactions/:id/void-approve', approveVoid);
  router.post('/pos/transactions/:id/void-approve', approveVoid);
  router.patch('/pos/transactions/:id/void-reject', rejectVoid);
  router.post('/pos/transactions/:id/void-reject', rejectVoid);
  router.post('/pos/validate-manager-pin', checkManagerPin);
}

async function requestVoid(context: RouteContext) {
  const caller = requirePermission(context, 'pos.transactions.void');
  const { body, db, params } = context;
  const data = await inTransaction(db, async (tx) => {
    const sale = await findSale(tx, params.id);
    if (sale.status === 'voided') fail(422, 'Transaction is already voided.');
    if (sale.void_status === 'pending') {
      const message = 'A void request is already pending for this transaction.';
      fail(422, message, undefined, 'VOID_ALREADY_PENDING');
    }
    if (sale.has_returns) {
      const message = 'This transaction has a return and can no longer be voided.';
      fail(422, message, undefined, 'POS_TXN_HAS_RETURN');
    }
    await saveRow(tx, 'pos_transactions', sale.id, {
      void_status: 'pending',
      void_reason: readReason(body, 'void_reason', 500),
      void_requested_by: caller.id,
      void_requested_at: new Date().toISOString(),
    });
    return transactionJson(tx, sale.id);
  });
  return { data, message: 'Void request submitted. Awaiting manager authorization.' };
}

/** A manager decides at the register, by entering a PIN on the cashier's device. */
async function authorizeVoid(context: RouteContext) {
  requirePermission(context, 'pos.transactions.void');
  const { body, db, params } = context;
  const missing = 'This transaction does not have a pending void request.';
  // Checked before the PIN, because failed PINs are counted.
  await findRequest(db, params.id, missing);
  const manager = await findManager(db, body, 'Invalid PIN. Ask a manager or administrator to enter their PIN.');
  const data = await inTransaction(db, async (tx) => {
    const sale = await findRequest(tx, params.id, missing);
    if (sale.void_requested_by === manager.id) {
      // In the inbox, an owner may decide alone.
      const place = isOwner(manager.permissions) ? ' Approve it under Approvals.' : '';
      const message = `You cannot authorize your own void request.${place}`;
      fail(403, message, undefined, 'SELF_AUTHORIZATION_NOT_ALLOWED');
    }
    return voidSaleTx(tx, sale, manager.id);
  });
  return { data, message: `Transaction voided. Authorized by ${manager.name}.` };
}

async function approveVoid(context: RouteContext) {
  const approver = await requireApprover(context, PERMISSIONS.posVoid);
  const { db, params } = context;
  const data = await inTransaction(db, async (tx) => {
    const sale = await findRequest(tx, params.id, 'No pending void request found for this transaction.');
    if (sale.void_requested_by === approver.id && !isOwner(approver.permissions)) {
      const message = 'You cannot approve your own void request. Ask another authorized user to review it.';
      fail(403, message, undefined, 'SELF_APPROVAL_NOT_ALLOWED');
    }
    return voidSaleTx(tx, sale, approver.id);
  });
  return { data, message: 'Void approved and inventory restored.' };
}

async function rejectVoid(context: RouteContext) {
  const reviewer = await requireApprover(context, PERMISSIONS.posVoid);
  const { body, db, params } = context;
  const data = await inTransaction(db, async (tx) => {
    const sale = await findRequest(tx, params.id, 'No pending void request found.');
    const reason = `${sale.void_reason ?? ''} | REJECTED: ${readReason(body, 'rejection_reason', 255)}`;
    await saveRow(tx, 'pos_transactions', sale.id, {
      void_status: 'rejected',
      void_reason: reason,
      void_authorized_by: reviewer.id,
      void_authorized_at: new Date().toISOString(),
    });
    return transactionJson(tx, sale.id);
  });
  return { data, message: 'Void request rejected. Transaction remains active.' };
}

/** For discounts that need a manager: the register sends this id along with the sale. */
async function checkManagerPin(context: RouteContext) {
  requirePermission(context, PERMISSIONS.posSell);
  const manager = await findManager(context.db, context.body, 'Invalid PIN.');
  return { valid: true, manager_name: manager.name, manager_id: manager.id, role: manager.roleName };
}

/** Reverses the stock, the customer's charge and the points of a sale, and returns its new state. */
async function voidSaleTx(tx: AppDbTx, sale: SaleState, approverId: string): Promise<PosTransaction | null> {
  const { id, transaction_no: docNo, customer_id: customerId, amount_charged_to_account: charged } = sale;
  if (sale.status === 'voided') throw new UserError('Sale is already voided');
  if (sale.has_returns) throw new UserError('This sale has returns, so it can’t be voided');
  const at = new Date().toISOString();
  const note = `Void ${docNo}`;
  await restockForReferenceTx(tx, {
    referenceType: 'pos_transaction',
    referenceId: id,
    returnType: 'sale_return',
    returnReferenceType: 'pos_void',
    note,
    at,
  });
  if (charged > 0 && customerId !== null) {
    await postEntryTx(tx, {
      customerId,
      entryType: 'reversal',
      credit: charged,
      referenceType: 'pos_void',
      referenceId: id,
      note,
      transactionDate: at,
    });
  }
  await saveRow(tx, 'pos_transactions', id, {
    status: 'voided',
    voided_at: at,
    voided_by: approverId,
    void_status: 'approved',
    void_authorized_at: at,
    void_authorized_by: approverId,
  });
  await reversePointsTx(tx, { source: 'pos', referenceId: id, docNo, userId: approverId, at });
  return transactionJson(tx, id);
}

async function findSale(db: AppDbTx, id: string | undefined): Promise<SaleState> {
  const [sale] = await db.all<SaleState>(
    `SELECT id, transaction_no, status, void_status, void_reason, void_requested_by, customer_id,
      amount_charged_to_account, EXISTS (SELECT 1 FROM pos_returns WHERE sale_id = pos_transactions.id) AS has_returns
    FROM pos_transactions WHERE id = ?`,
    [id ?? ''],
  );
  return sale ?? notFound('Transaction');
}

async function findRequest(db: AppDbTx, id: string | undefined, missing: string): Promise<SaleState> {
  const sale = await findSale(db, id);
  return sale.void_status === 'pending' ? sale : fail(422, missing);
}

async function findManager(db: AppDb, { pin }: JsonObject, refusal: string): Promise<SessionUser> {
  const secret = secretText(pin);
  if (!isPin(secret)) invalid('pin', 'The pin must be between 4 and 6 digits.');
  const manager = await findApprover(db, secret, PERMISSIONS.posVoid);
  return manager ?? fail(403, refusal, undefined, 'INVALID_MANAGER_PIN');
}

function readReason(body: JsonObject, field: 'void_reason' | 'rejection_reason', longest: number): string {
  const reason = trimmed(body[field]) ?? '';
  const name = field.replace('_', ' ');
  const length = Array.from(reason).length;
  if (length < 5) invalid(field, `The ${name} must be at least 5 characters.`);
  if (length > longest) invalid(field, `The ${name} must not be greater than ${longest} characters.`);
  return reason;
}
