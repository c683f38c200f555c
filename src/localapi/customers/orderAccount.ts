import type { AppDbTx } from '@/devicedb/AppDb';
import { notFound } from '@/localapi/core/replies';
import { fullDaysSince, phDayKey, type Instant } from '@/rules/businessTime';
import { type Centavos, pesos } from '@/rules/money';
import type { OrderInvoice, SalesOrder } from '@/rules/records/SalesOrder';

import { termsOf } from './customerRecord';

/** A row of `orders`. */
export interface OrderRow {
  id: string;
  order_no: string | null;
  customer_id: string;
  status: SalesOrder['status'];
  order_date: string;
  delivery_date: string | null;
  price_level_id: string | null;
  subtotal: Centavos;
  discount_amount: Centavos;
  total_amount: Centavos;
  notes: string | null;
  created_by: string | null;
  credit_override_by: string | null;
  created_at: string;
  delivered_at: string | null;
  terms: string | null;
  tax_amount: Centavos;
  vatable_sales: Centavos;
  vat_exempt_sales: Centavos;
  zero_rated_sales: Centavos;
  amount_paid: Centavos;
  due_date: string | null;
  voided_at: string | null;
  void_reason: string | null;
  shift_id: string | null;
  discount_approved_by: string | null;
  points_earned: number;
  discount_type_id: string | null;
  discount_id_number: string | null;
}

/** Orders that are on the customer's account: neither drafts nor cancelled. */
export const POSTED_SQL = "status NOT IN ('pending', 'cancelled')";

/** Orders that a customer still owes something on. */
export const OPEN_SQL = `total_amount > amount_paid AND ${POSTED_SQL}`;

/** For FROM: the orders that a customer (?) still owes money on, earliest due date first. */
export const OPEN_ORDERS = `orders WHERE customer_id = ? AND ${OPEN_SQL}
  ORDER BY ifnull(due_date, order_date), created_at, rowid`;

/** An order that a customer still owes money on. */
export interface OpenOrder {
  id: string;
  orderNo: string | null;
  orderDate: string;
  /** The order date if the order has no due date. */
  dueDate: string;
  total: Centavos;
  paid: Centavos;
  balance: Centavos;
  /** Full periods of 24 hours since the order was due. */
  overdueDays: number;
}

export async function listOpenOrders(
  db: AppDbTx,
  customerId: string,
  asOf: Instant = Date.now(),
): Promise<OpenOrder[]> {
  const orders = await db.all<Omit<OpenOrder, 'overdueDays'>>(
    `SELECT id, order_no AS orderNo, order_date AS orderDate, ifnull(due_date, order_date) AS dueDate,
      total_amount AS total, amount_paid AS paid, total_amount - amount_paid AS balance
    FROM ${OPEN_ORDERS}`,
    [customerId],
  );
  return orders.map((order) => Object.assign(order, { overdueDays: fullDaysSince(order.dueDate, asOf) }));
}

export function isPostedOrder({ status }: { status: string }): boolean {
  return status !== 'pending' && status !== 'cancelled';
}

export async function findOrder(db: AppDbTx, id = ''): Promise<OrderRow> {
  const [order] = await db.all<OrderRow>('SELECT * FROM orders WHERE id = ?', [id]);
  return order ?? notFound('Order');
}

/** What the order still owes. */
export function orderDue({ status, total_amount, amount_paid }: OrderRow): Centavos {
  return status === 'cancelled' ? 0 : total_amount - amount_paid;
}

/** Starts on the business day after the due date. */
export function orderOverdue(order: OrderRow, at: Instant = Date.now()): boolean {
  const { due_date: dueDate } = order;
  return isPostedOrder(order) && orderDue(order) > 0 && dueDate !== null && phDayKey(dueDate) < phDayKey(at);
}

/** An order for a screen that expects an invoice, which local mode doesn't have. */
export function orderDocRaw(order: OrderRow): OrderInvoice {
  return {
    id: order.id,
    invoice_no: order.order_no,
    order_id: order.id,
    customer_id: order.customer_id,
    issue_date: order.order_date,
    due_date: order.due_date ?? order.order_date,
    terms: termsOf(order.terms),
    subtotal: pesos(order.subtotal),
    discount_amount: pesos(order.discount_amount),
    tax_amount: pesos(order.tax_amount),
    vatable_sales: pesos(order.vatable_sales),
    vat_exempt_sales: pesos(order.vat_exempt_sales),
    total: pesos(order.total_amount),
    amount_paid: pesos(order.status === 'cancelled' ? 0 : order.amount_paid),
    amount_due: pesos(orderDue(order)),
    status: documentStatus(order),
    void_status: null,
    void_reason: order.void_reason,
    void_requested_at: order.voided_at,
    created_at: order.created_at,
  };
}

function documentStatus(order: OrderRow): OrderInvoice['status'] {
  if (order.status === 'cancelled') return 'void';
  if (orderDue(order) <= 0) return 'paid';
  if (orderOverdue(order)) return 'overdue';
  return order.amount_paid > 0 ? 'partial' : 'sent';
}
