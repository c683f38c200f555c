/*
 * Handles the request that turns a cart into a recorded sale. In one transaction, it looks for a
 * sale with the same key, or else checks the shift, prices the cart, reads the payments and
 * records the sale, then builds the reply from the stored rows. The first failing check throws,
 * and the order of the checks decides which message the register gets.
 */
import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { assertSafe } from '@/localapi/core/assertSafe';
import { requirePermission, staffCan } from '@/localapi/core/guards';
import { numberFrom } from '@/localapi/core/numberFrom';
import { bool, trimmed } from '@/localapi/core/params';
import { fail, invalid, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { knownUserId } from '@/localapi/people/users';
import { isValidDayKey } from '@/rules/businessTime';
import { isObject, type JsonObject } from '@/rules/jsonObject';
import { cents } from '@/rules/money';
import { readMethodType } from '@/rules/paymentMethodTypes';
import { PERMISSIONS } from '@/rules/permissions';

import { readCart } from './cart';
import { assertListedPrices, assertSellableLots, priceCart } from './cartPricing';
import { recordSaleTx, type SalePayment } from './recordSale';
import { transactionJson } from './saleRecords';
import { getShift } from './shifts';

export function registerCheckout(router: Router): void {
  router.post('/pos/transactions', sell);
}

/** A repeated key is answered with the sale that it made, whatever has changed since. */
async function sell(context: RouteContext) {
  const cashier = requirePermission(context, PERMISSIONS.posSell);
  const { body, db, headers } = context;
  const key = trimmed(headers['idempotency-key']);
  // The reply is built inside the transaction, so if that fails the sale is undone too and can be
  // sent again.
  const sale = await inTransaction(db, async (tx) => {
    // The key is looked up before the body is checked, so a repeat succeeds even if its shift has
    // closed since.
    const id = (await findByKey(tx, key)) ?? (await sellTx(tx, body, cashier, key));
    return transactionJson(tx, id);
  });
  return ok(sale, 201);
}

async function findByKey(tx: AppDbTx, key: string | null): Promise<string | null> {
  if (key === null) return null;
  const [sale] = await tx.all<{ id: string }>('SELECT id FROM pos_transactions WHERE idempotency_key = ?', [key]);
  return sale?.id ?? null;
}

async function sellTx(tx: AppDbTx, body: JsonObject, cashier: SessionUser, key: string | null): Promise<string> {
  const shiftId = await findOpenShift(tx, body);
  const tenders: unknown[] = Array.isArray(body.payments) ? body.payments : [];
  if (tenders.length === 0) invalid('payments', 'At least one payment is required.');
  const cart = await priceCart(tx, readCart(body), staffCan(cashier, PERMISSIONS.posPriceOverride));
  assertListedPrices(cart);
  const isOffline = bool(body.offline);
  // An offline sale is accepted with a lot that has expired or was recalled, but its prices are
  // still checked.
  if (!isOffline) assertSellableLots(cart);
  // The approver is looked up only if the whole sale has a discount; discounts on single lines
  // don't count.
  return recordSaleTx(tx, {
    cart,
    payments: await readPayments(tx, tenders),
    customerName: readWalkInName(body),
    shiftId,
    cashierId: cashier.id,
    at: readInstant(body),
    isOffline,
    idempotencyKey: key,
    approverId: cart.txnDiscount && (await knownUserId(tx, body.discount_approved_by)),
  });
}

async function findOpenShift(tx: AppDbTx, body: JsonObject): Promise<string> {
  const id = trimmed(body.session_id) ?? invalid('session_id', 'The session id field is required.');
  const shift = (await getShift(tx, id)) ?? invalid('session_id', 'The selected session id is invalid.');
  if (shift.status === 'closed') {
    const message = 'This session is closed. Open a new session to sell.';
    fail(422, message, { session_id: ['This session is closed.'] });
  }
  return id;
}

function readWalkInName({ customer_name: name }: JsonObject): string | null {
  // Splits by code points, so that the cut can't fall inside an emoji's surrogate pair.
  const signs = Array.from(trimmed(name) ?? '');
  return signs.slice(0, 150).join('') || null;
}

/** Payments of 0 are left out. */
async function readPayments(tx: AppDbTx, tenders: readonly unknown[]): Promise<SalePayment[]> {
  const methods = await tx.all<{ id: string; type: string; name: string }>(
    'SELECT id, type, name FROM payment_methods WHERE is_active = 1',
  );
  // Runs across all payments, so that their sum is checked for overflow as well as each amount.
  let paid = 0;
  return tenders.flatMap((value, index) => {
    const tender = isObject(value) ? value : {};
    const field = `payments.${index}.amount`;
    // A missing amount counts as 0 and is dropped, while text such as "ten" is refused.
    const amount = cents(numberFrom(tender.amount || 0) ?? invalid(field, 'The amount must be a number.'));
    // Comes before the method lookup, so a dropped entry may name an unknown method.
    if (amount <= 0) return [];
    paid += amount;
    assertSafe(field, paid);
    const method =
      methods.find(({ id }) => id === tender.payment_method_id) ??
      invalid(`payments.${index}.payment_method_id`, 'The selected payment method is invalid.');
    const referenceNo = trimmed(tender.reference_no);
    const { id: paymentMethodId, name: methodName } = method;
    return [{ method: readMethodType(method.type), amount, referenceNo, paymentMethodId, methodName }];
  });
}

/** An offline sale keeps its own time. */
function readInstant({ offline, transacted_at: at }: JsonObject): string {
  if (!bool(offline) || !at) return new Date().toISOString();
  // The day is checked separately because Date.parse may roll a date such as February 30 over into
  // March.
  const time = typeof at === 'string' && isValidDayKey(at.slice(0, 10)) ? Date.parse(at) : Number.NaN;
  if (Number.isNaN(time)) invalid('transacted_at', 'The transacted at is not a valid date.');
  return new Date(time).toISOString();
}
