import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { recordOf } from '@/client/http/recordOf';
import { num, record, str, text } from '@/rules/wire';

/** An order as it is asked for. Money is in pesos. */
export interface OrderInput {
  customerId: string;
  lines: readonly OrderLineInput[];
  /** Business days, or null. */
  orderDate: string | null;
  expectedDeliveryDate: string | null;
  notes: string;
}

export interface OrderLineInput {
  productId: string;
  variantId: string | null;
  productBatchId: string | null;
  /** In the selling unit, as the price is of one. */
  quantity: number;
  sellUom: 'base' | 'pack';
  unitPrice: number;
  /** Null for a typed price. */
  priceLevelId: string | null;
  /** As it was given: in percent, or in pesos. */
  discount: { type: 'pct' | 'amt'; value: number };
  /** What it comes to. */
  discountAmount: number;
}

export interface SavedOrder {
  /** Empty where the reply names none. */
  orderId: string;
  orderNo: string | null;
  total: number;
}

/** The backend records what comes under one key once, however often it is sent. */
export async function createDraftOrder(order: OrderInput, key: string): Promise<SavedOrder> {
  return savedOrder(await post(EP.ORDERS.LIST, draftOrderBody(order), key));
}

export async function completeOrder(order: OrderInput, key: string): Promise<SavedOrder> {
  return savedOrder((await post(EP.ORDERS.COMPLETE, completeOrderBody(order), key)).order);
}

async function post(path: string, body: object, key: string) {
  return recordOf((await api.post<unknown>(path, body, { headers: { 'Idempotency-Key': key } })).data);
}

function savedOrder(reply: unknown): SavedOrder {
  const { id, order_no: number, total } = record(reply);
  return { orderId: text(id), orderNo: str(number), total: num(total) };
}

/** A draft keeps the kind of each discount: it may still be counted anew. */
export function draftOrderBody(order: OrderInput) {
  return { ...headerBody(order), items: order.lines.map((line) => ({ ...itemBody(line), ...draftDiscount(line) })) };
}

export function completeOrderBody(order: OrderInput) {
  const items = order.lines.map((line) => ({
    ...itemBody(line),
    ...(line.discountAmount > 0 && { discount_amount: line.discountAmount }),
  }));
  return { ...headerBody(order), vat_inclusive: true, items };
}

function headerBody({ customerId, orderDate, expectedDeliveryDate, notes }: OrderInput) {
  return {
    customer_id: customerId,
    ...(orderDate && { order_date: orderDate }),
    ...(expectedDeliveryDate && { expected_delivery_date: expectedDeliveryDate }),
    ...(notes.trim() && { notes: notes.trim() }),
  };
}

function itemBody(line: OrderLineInput) {
  const { productId, quantity, sellUom, unitPrice, priceLevelId, productBatchId, variantId } = line;
  return {
    product_id: productId,
    quantity,
    sell_uom: sellUom,
    unit_price: unitPrice,
    ...(priceLevelId && { price_level_id: priceLevelId }),
    ...(productBatchId && { product_batch_id: productBatchId }),
    ...(variantId && { variant_id: variantId }),
  };
}

function draftDiscount({ discount: { type, value } }: OrderLineInput) {
  if (value <= 0) return {};
  return type === 'pct'
    ? { discount_type: 'percentage', discount_pct: Math.min(value, 100) / 100 }
    : { discount_type: 'fixed_amount', discount_value: value };
}
