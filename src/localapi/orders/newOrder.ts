import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import { listAllDiscountTypes, type SaleDiscount } from '@/localapi/catalogue/discountTypes';
import { instantOf } from '@/localapi/core/instantOf';
import { trimmed } from '@/localapi/core/params';
import { invalid } from '@/localapi/core/replies';
import { nextRefTx } from '@/localapi/core/sequences';
import { UserError } from '@/localapi/core/UserError';
import { termsOf } from '@/localapi/customers/customerRecord';
import { loadCustomer, type CustomerRow } from '@/localapi/customers/customers';
import type { SqlValue } from '@/platform/database/driver';
import type { JsonObject } from '@/rules/jsonObject';
import type { SaleComputation } from '@/rules/saleCalculator';
import type { SalesOrder } from '@/rules/records/SalesOrder';

import { insertOrderLines, readOrderLines, type OrderLine } from './orderLines';

/** The fields that a draft and a completed order share. */
export interface OrderRequest {
  customer: CustomerRow;
  terms: string;
  lines: OrderLine[];
  /** All discount types by id. */
  discounts: ReadonlyMap<string, SaleDiscount>;
  at: string;
  deliveryDate: string | null;
  notes: string | null;
}

export async function readOrderRequest(tx: AppDbTx, body: JsonObject): Promise<OrderRequest> {
  const customerId = trimmed(body.customer_id) ?? invalid('customer_id', 'Pick a customer.');
  const customer = (await loadCustomer(tx, customerId)) ?? invalid('customer_id', 'Customer not found.');
  refuseHeld(customer);
  assertActive(customer);
  const discounts = new Map((await listAllDiscountTypes(tx)).map((type) => [type.id, type]));
  return {
    customer,
    terms: termsOf(customer.payment_terms),
    lines: await readOrderLines(tx, body.items, discounts),
    discounts,
    at: instantOf(body.order_date, 'order_date'),
    deliveryDate: readDeliveryDate(body),
    notes: trimmed(body.notes),
  };
}

/** A deleted customer must not get a debt that no list would show. */
export function assertActive({ is_active }: Pick<CustomerRow, 'is_active'>): void {
  if (is_active !== 1) throw new UserError('That customer is inactive.');
}

/** Writes an order with its lines, and returns its number. */
export async function insertOrderTx(
  tx: AppDbTx,
  request: OrderRequest,
  computed: SaleComputation<OrderLine>,
  order: { id: string; status: SalesOrder['status']; created_by: string; [column: string]: SqlValue },
): Promise<string> {
  const { customer, terms, lines, at, deliveryDate, notes } = request;
  const orderNo = await nextRefTx(tx, 'SO');
  await insertRow(tx, 'orders', {
    order_no: orderNo,
    customer_id: customer.id,
    order_date: at,
    created_at: at,
    delivery_date: deliveryDate,
    price_level_id: lines.find(({ priceLevelId }) => priceLevelId !== null)?.priceLevelId ?? null,
    subtotal: computed.subtotal,
    total_amount: computed.total,
    tax_amount: computed.taxAmount,
    vatable_sales: computed.vatableSales,
    vat_exempt_sales: computed.vatExemptSales,
    zero_rated_sales: computed.zeroRatedSales,
    notes,
    terms,
    ...order,
  });
  await insertOrderLines(tx, order.id, computed.lines);
  return orderNo;
}

function refuseHeld({ name, credit_hold: isHeld, credit_hold_reason: reason }: CustomerRow): void {
  if (isHeld !== 1) return;
  const why = reason ? `Reason: ${reason}. ` : '';
  const message = `${name} is on credit hold and cannot be given new orders. ${why}`;
  invalid('customer_id', `${message}Lift the hold from the customer's credit account to continue.`);
}

/** Stored as it was sent, once it is known to be a valid day. */
function readDeliveryDate({ expected_delivery_date: value }: JsonObject): string | null {
  instantOf(value, 'expected_delivery_date');
  return trimmed(value);
}
