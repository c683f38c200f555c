import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { requirePermission } from '@/localapi/core/guards';
import { numberFrom } from '@/localapi/core/numberFrom';
import { getOpenShiftId } from '@/localapi/core/openShift';
import { str } from '@/localapi/core/params';
import { invalid, ok } from '@/localapi/core/replies';
import { requestId } from '@/localapi/core/requestId';
import type { RouteContext } from '@/localapi/core/Router';
import { UserError } from '@/localapi/core/UserError';
import { dueDateFor } from '@/localapi/customers/arLedger';
import { applyCreditNoteTx } from '@/localapi/customers/creditNotes';
import type { CustomerRow } from '@/localapi/customers/customers';
import { collectPaymentTx, type TenderDetails, type TenderMethod } from '@/localapi/customers/payments';
import { knownApproverId } from '@/localapi/people/approvers';
import { isObject, type JsonObject } from '@/rules/jsonObject';
import { cents, pesos } from '@/rules/money';
import { PERMISSIONS } from '@/rules/permissions';
import { computeSale } from '@/rules/saleCalculator';

import { getSavedOrder } from './drafts';
import { insertOrderTx, readOrderRequest } from './newOrder';
import { pickOrder, postOrderTx } from './postOrder';

/** Money that comes with the order. Amounts are in centavos. */
interface Tender {
  amount: number;
  method: TenderMethod;
  referenceNo: string | null;
  details: TenderDetails;
}

/** Sells an order at once. A request that comes again is answered with its order, whatever has changed since. */
export async function completeOrder(context: RouteContext) {
  requirePermission(context, PERMISSIONS.ordersManage);
  const id = await requestId(context);
  const order = await inTransaction(
    context.db,
    async (tx) => (await getSavedOrder(tx, id)) ?? (await completeTx(tx, context, id)),
  );
  return ok({ order: { id, order_no: order.order_no, total: pesos(order.total_amount) }, invoice: null }, 201);
}

async function completeTx(tx: AppDbTx, context: RouteContext, id: string) {
  const { body } = context;
  const user = requirePermission(context, PERMISSIONS.ordersManage);
  const request = await readOrderRequest(tx, body);
  const discountId = str(body.discount_type_id);
  const discount =
    discountId === null
      ? null
      : (request.discounts.get(discountId) ?? invalid('discount_type_id', 'That discount no longer exists.'));
  const tender = await readTender(tx, body);
  const credits = readCredits(body);
  if (credits.length > 0) requirePermission(context, PERMISSIONS.creditNotesApply);
  const computed = computeSale(request.lines, discount);
  const { total } = computed;
  const paid = tender?.amount ?? 0;
  if (paid > total) throw new UserError('The payment is more than the order total.');
  assertWithinLimit(request.customer, total - paid);

  const { customer, lines, terms, at } = request;
  const goods = lines.filter(({ isTrackable }) => isTrackable);
  const picks = await pickOrder(tx, id, goods, at);
  const [customerId, userId] = [customer.id, user.id];
  const orderNo = await insertOrderTx(tx, request, computed, {
    id,
    status: 'confirmed',
    created_by: userId,
    due_date: dueDateFor(terms, at),
    shift_id: await getOpenShiftId(tx),
    discount_amount: computed.transactionDiscountAmount,
    discount_type_id: discountId,
    discount_id_number: discount && str(body.discount_id_number),
    discount_approved_by: discount && (await knownApproverId(tx, body.discount_approved_by, PERMISSIONS.posVoid)),
  });
  await postOrderTx(tx, { id, orderNo, customerId, terms, total, picks, userId, at });
  if (tender) await collectPaymentTx(tx, { ...tender, customerId, note: null, orderIds: [id], receivedBy: userId, at });
  const now = new Date().toISOString();
  for (const credit of credits) await applyCreditNoteTx(tx, { ...credit, orderId: id, at: now });
  return { order_no: orderNo, total_amount: total };
}

/** What is paid at once does not count against the limit. */
function assertWithinLimit({ credit_limit: limit, current_balance: balance }: CustomerRow, added: number): void {
  if (limit === null || balance + added <= limit) return;
  throw new UserError('This would put the customer over their credit limit.');
}

/** Null when nothing is paid now. */
async function readTender(tx: AppDbTx, body: JsonObject): Promise<Tender | null> {
  const methodId = str(body.payment_method_id);
  const amount = methodId === null ? 0 : readAmount('amount', body.amount);
  if (amount <= 0) return null;
  const [method] = await tx.all<TenderMethod>('SELECT id, type, name FROM payment_methods WHERE id = ?', [methodId]);
  const bank = isObject(body.bank_details) ? body.bank_details : {};
  return {
    amount,
    method: method ?? invalid('payment_method_id', 'Pick a payment method.'),
    referenceNo: str(body.reference_no),
    details: {
      change_amount: Math.max(0, readAmount('amount_tendered', body.amount_tendered) - amount),
      check_no: str(bank.check_number),
      check_bank: str(bank.bank_name),
      check_date: str(bank.check_date),
      account_name: str(bank.account_name),
      account_number: str(bank.account_number),
      signature: null,
    },
  };
}

function readCredits({ credit_applications: list }: JsonObject): { creditNoteId: string; amount: number }[] {
  const credits: unknown[] = Array.isArray(list) ? list : [];
  return credits.map((value, index) => {
    const credit = isObject(value) ? value : {};
    const amount = readAmount(`credit_applications.${index}.amount`, credit.amount);
    return { creditNoteId: str(credit.credit_note_id) ?? '', amount };
  });
}

function readAmount(field: string, value: unknown): number {
  return cents(numberFrom(value || 0) ?? invalid(field, 'The amount must be a number.'));
}
