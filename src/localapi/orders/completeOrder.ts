import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import type { SaleDiscount } from '@/localapi/catalogue/discountTypes';
import { assertCan, requirePermission, type Actor } from '@/localapi/core/guards';
import { getOpenShiftId } from '@/localapi/core/openShift';
import { trimmed } from '@/localapi/core/params';
import { invalid, ok } from '@/localapi/core/replies';
import { requestId } from '@/localapi/core/requestId';
import type { RouteContext } from '@/localapi/core/Router';
import { UserError } from '@/localapi/core/UserError';
import { dueDateFor } from '@/localapi/customers/arLedger';
import { applyCreditNoteTx } from '@/localapi/customers/creditNotes';
import type { CustomerRow } from '@/localapi/customers/customers';
import { collectPaymentTx } from '@/localapi/customers/payments';
import { readCredits, readTender } from '@/localapi/customers/tender';
import { knownUserId } from '@/localapi/people/users';
import { pickGoods } from '@/localapi/stock/allocation';
import { baseQuantity } from '@/rules/baseQuantity';
import type { JsonObject } from '@/rules/jsonObject';
import { pesos } from '@/rules/money';
import { overLimitBy } from '@/rules/overLimitBy';
import { PERMISSIONS } from '@/rules/permissions';
import { computeSale } from '@/rules/saleCalculator';

import { CreditLimitError } from './creditCheck';
import { getSavedOrder } from './drafts';
import { insertOrderTx, readOrderRequest } from './newOrder';
import type { OrderLine } from './orderLines';
import { postOrderTx } from './postOrder';

/** Lets an order exceed the customer's credit limit. Only code can set this, never a request. */
interface LimitOverride {
  overrideCreditLimit?: boolean;
  /** The seller by default. Must be allowed to approve it. */
  limitApprover?: Actor;
}

/**
 * Sells an order at once. A repeated request is answered with its order, whatever has changed since. Shipping is in
 * centavos; a device charges none.
 */
export async function completeOrder(
  context: RouteContext,
  shipping = 0,
  { overrideCreditLimit = false, limitApprover }: LimitOverride = {},
) {
  const user = requirePermission(context, PERMISSIONS.ordersManage);
  const id = await requestId(context);
  const approver = overrideCreditLimit ? (limitApprover ?? user) : null;
  const sale = { id, userId: user.id, shipping, approver };
  const order = await inTransaction(
    context.db,
    async (tx) => (await getSavedOrder(tx, id)) ?? (await completeTx(tx, context, sale)),
  );
  return ok({ order: { id, order_no: order.order_no, total: pesos(order.total_amount) }, invoice: null }, 201);
}

async function completeTx(
  tx: AppDbTx,
  context: RouteContext,
  { id, userId, shipping, approver }: { id: string; userId: string; shipping: number; approver: Actor | null },
) {
  const { body } = context;
  const request = await readOrderRequest(tx, body);
  const { customer, lines, discounts, terms, at } = request;
  if (approver) {
    assertCan(approver, PERMISSIONS.creditOverride, 'Going past the credit limit needs a manager’s approval.');
  }
  const discount = readDiscount(body, discounts);
  const tender = trimmed(body.payment_method_id) === null ? null : await readTender(tx, body, 'amount_tendered');
  const credits = readCredits(body);
  if (credits.length > 0) requirePermission(context, PERMISSIONS.creditNotesApply);
  const computed = computeSale(lines, discount);
  const total = computed.total + shipping;
  const paid = tender?.amount ?? 0;
  if (paid > total) throw new UserError('The payment is more than the order total.');
  const overriddenBy = whoOverrides(customer, total - paid, approver);
  const goods = lines
    .filter(({ isTrackable }) => isTrackable)
    .map(({ productId, quantity, packSize, lotId }) => ({
      productId,
      baseQty: baseQuantity(quantity, packSize),
      lotId,
    }));
  const picks = await pickGoods(tx, goods, { at });

  const orderNo = await insertOrderTx(
    tx,
    request,
    { ...computed, total },
    {
      id,
      status: 'confirmed',
      created_by: userId,
      credit_override_by: overriddenBy?.id ?? null,
      due_date: dueDateFor(terms, at),
      shift_id: await getOpenShiftId(tx),
      discount_id_number: idNumbers(discount && trimmed(body.discount_id_number), lines),
      ...(discount && {
        discount_amount: computed.transactionDiscountAmount,
        discount_type_id: discount.id,
        discount_approved_by: await knownUserId(tx, body.discount_approved_by),
      }),
    },
  );
  const customerId = customer.id;
  await postOrderTx(tx, { id, orderNo, customerId, terms, total, picks, userId, at });
  if (tender) await collectPaymentTx(tx, { ...tender, customerId, note: null, orderIds: [id], receivedBy: userId, at });
  const now = new Date().toISOString();
  for (const credit of credits) await applyCreditNoteTx(tx, { ...credit, orderId: id, at: now });
  return { order_no: orderNo, total_amount: total };
}

/** Inactive ones are accepted, because the order was agreed on. */
function readDiscount(body: JsonObject, discounts: ReadonlyMap<string, SaleDiscount>): SaleDiscount | null {
  const id = trimmed(body.discount_type_id);
  return id === null ? null : (discounts.get(id) ?? invalid('discount_type_id', 'That discount no longer exists.'));
}

/** The numbers of all discount cards of the order, for its printouts. */
function idNumbers(ofOrder: string | null, lines: readonly OrderLine[]): string | null {
  const ofLines = lines.map(({ lineDiscount, discountIdNumber }) => lineDiscount && discountIdNumber);
  return [...new Set([ofOrder, ...ofLines].filter(Boolean))].join(', ') || null;
}

/** The approver if the order exceeds the credit limit, otherwise null. What is paid at once does not count. */
function whoOverrides(
  { credit_limit: limit, current_balance: balance }: CustomerRow,
  added: number,
  approver: Actor | null,
): Actor | null {
  const projected = balance + added;
  if (limit === null || added <= 0 || overLimitBy(limit, projected) === 0) return null;
  if (!approver) throw new CreditLimitError(limit, projected);
  return approver;
}
