import { customerName } from '@/client/customers/customers';
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { DONE } from '@/client/http/promised';
import { recordOf } from '@/client/http/recordOf';
import { grossOf, pesos, type Pesos, pesosToCentavos } from '@/rules/money';
import { termsLabel } from '@/rules/paymentTerms';
import { personName } from '@/rules/personName';
import type { CustomerRef } from '@/rules/records/CustomerRecord';
import type {
  CreditCheckResult,
  OrderPayment as OrderPaymentRecord,
  OrderSettlement,
  SalesOrder,
  SalesOrderDetail,
  SalesOrderItem,
} from '@/rules/records/SalesOrder';
import { nameOf, num, pageOf, record, rows, str, text, type Page, type Untrusted } from '@/rules/wire';

/** Without these, no order can be made: it is for a customer, who has to be found. */
export const ORDERING = ['orders.create', 'customers.read'] as const;

/** An order as its list shows it. */
export interface OrderListRow {
  id: string;
  no: string;
  customerName: string | null;
  orderDate: string | null;
  total: Pesos;
  /** "pending" is a draft. */
  status: string;
  paymentStatus: string;
  invoiceNo: string | null;
  invoiceStatus: string | null;
}

/** An order as its own page shows it. */
export interface OrderDetail {
  id: string;
  no: string;
  /** "pending" is a draft. */
  status: string;
  paymentStatus: string;
  returnStatus: string | null;
  orderDate: string | null;
  deliverBy: string | null;
  deliveredAt: string | null;
  /** After the lines' own discounts, before the order's. */
  subtotal: Pesos;
  /** On the whole order. */
  discount: Pesos;
  shipping: Pesos;
  tax: Pesos;
  total: Pesos;
  paid: Pesos;
  due: Pesos;
  notes: string | null;
  createdBy: string | null;
  discountApprovedBy: string | null;
  /** Where its goods leave from, on a server that has several. */
  warehouse: string | null;
  branch: string | null;
  customer: OrderCustomer | null;
  items: OrderItem[];
  /** What the customer owes for: in local mode the order itself, once it is confirmed. */
  invoice: OrderInvoice | null;
  /** All that a server has issued for the order, void ones too. */
  invoices: OrderInvoice[];
}

export interface OrderCustomer {
  id: string;
  name: string;
  /** Number, phone and terms in one line. */
  meta: string;
  preferredLevel: string | null;
}

export interface OrderItem {
  id: string;
  name: string;
  variant: string | null;
  /** In `unit`: packs for a line that sold packs. */
  qty: number;
  unit: string | null;
  price: Pesos;
  /** With the line's share of the discount on the whole order. */
  discount: Pesos;
  total: Pesos;
  lots: OrderLot[];
  returned: number;
  priceLevel: string | null;
}

/** A lot that goods of an order come from. */
export interface OrderLot {
  no: string | null;
  expiry: string | null;
}

export interface OrderInvoice {
  id: string;
  no: string | null;
  status: string;
  voidStatus: string | null;
  voidReason: string | null;
  voidRequestedAt: string | null;
  issueDate: string | null;
  dueDate: string | null;
  total: Pesos;
  paid: Pesos;
  due: Pesos;
  payments: OrderPayment[];
}

export interface OrderPayment {
  id: string;
  method: string;
  amount: Pesos;
  change: Pesos;
  reference: string | null;
  date: string | null;
}

/** How an order fits into its customer's credit. */
export interface OrderCreditCheck {
  /** The customer has a limit. */
  applicable: boolean;
  allowed: boolean;
  limit: Pesos;
  outstanding: Pesos;
  orderTotal: Pesos;
  overBy: Pesos;
}

export interface OrderFilters {
  status: string;
  search: string;
  /** Business days, or empty. */
  from: string;
  to: string;
  page: number;
}

export async function fetchOrders(filters: OrderFilters): Promise<Page<OrderListRow>> {
  const given = Object.entries(filters).filter(([, value]) => value !== '');
  const params = { per_page: 25, ...Object.fromEntries(given) };
  return pageOf((await api.get<unknown>(EP.ORDERS.LIST, { params })).data, mapOrderSummary);
}

export async function fetchOrder(id: string): Promise<OrderDetail> {
  return mapOrder((await api.get<unknown>(EP.ORDERS.ONE(id))).data);
}

export async function fetchCreditCheck(id: string): Promise<OrderCreditCheck> {
  return mapCreditCheck((await api.get<unknown>(EP.ORDERS.CREDIT_CHECK(id))).data);
}

export async function setOrderStatus(id: string, status: 'confirmed' | 'cancelled'): Promise<void> {
  await api.put(EP.ORDERS.STATUS(id), { status });
}

export async function deleteOrder(id: string): Promise<void> {
  await api.delete(EP.ORDERS.ONE(id));
}

export async function voidOrder(id: string, reason: string): Promise<void> {
  await api.post(EP.ORDERS.VOID(id), { void_reason: reason.trim() }, DONE);
}

/** What the customer still has to do with: not one that is void. */
export function activeInvoice({ invoice }: Pick<OrderDetail, 'invoice'>): OrderInvoice | null {
  return invoice?.status === 'void' ? null : invoice;
}

/** What the lines cost before any discount. Their own figures hold a share of the discount on the whole order. */
export function orderGross({ items }: Pick<OrderDetail, 'items'>): number {
  return pesos(items.reduce((sum, item) => sum + pesosToCentavos(itemGross(item)), 0));
}

/** What the lines take off by themselves, before the discount on the whole order. */
export function lineDiscounts(order: Pick<OrderDetail, 'items' | 'subtotal'>): Pesos {
  return Math.max(0, pesos(pesosToCentavos(orderGross(order)) - pesosToCentavos(order.subtotal)));
}

export function itemGross({ qty, price }: Pick<OrderItem, 'qty' | 'price'>): number {
  return grossOf(qty, price);
}

/** Credit notes stand among an order's payments. */
export function isCreditNote({ id }: OrderPayment): boolean {
  return id.startsWith('cn-');
}

export function mapOrderSummary(wire: unknown): OrderListRow {
  const order = record<SalesOrder>(wire);
  const invoice = record(order.invoice);
  return {
    id: text(order.id),
    no: str(order.order_no) ?? 'Order',
    customerName: order.customer ? customerName(order.customer) : null,
    orderDate: str(order.order_date),
    total: num(order.total),
    status: str(order.status) ?? 'pending',
    paymentStatus: str(order.payment_status) ?? 'unpaid',
    invoiceNo: str(invoice.invoice_no),
    invoiceStatus: str(invoice.status),
  };
}

export function mapOrder(reply: unknown): OrderDetail {
  const order = recordOf<SalesOrderDetail>(reply);
  const { no, status, paymentStatus, orderDate, total } = mapOrderSummary(order);
  const invoice = order.invoice ?? order.settlement;
  return {
    id: text(order.id),
    no,
    status,
    paymentStatus,
    returnStatus: str(order.return_status),
    orderDate,
    deliverBy: str(order.expected_delivery_date),
    deliveredAt: str(order.delivered_at),
    subtotal: num(order.subtotal),
    discount: num(order.discount_amount),
    shipping: num(order.shipping_amount),
    tax: num(order.tax_amount),
    total,
    paid: num(order.amount_paid),
    due: num(order.amount_due),
    notes: str(order.notes),
    createdBy: personName(order.created_by) ?? personName(order.createdBy),
    discountApprovedBy: personName(order.discount_approved_by),
    warehouse: nameOf(order.warehouse),
    branch: nameOf(order.branch),
    customer: order.customer ? mapOrderCustomer(record(order.customer)) : null,
    items: rows(order.items).map(mapItem),
    invoice: invoice ? mapInvoice(record(invoice)) : null,
    invoices: rows(order.invoices).map(mapInvoice),
  };
}

function mapOrderCustomer(customer: Untrusted<CustomerRef>): OrderCustomer {
  const phone = str(customer.mobile) ?? str(customer.phone);
  return {
    id: text(customer.id),
    name: customerName(customer),
    meta: [str(customer.customer_no), phone, termsLabel(str(customer.payment_terms))].filter(Boolean).join(' · '),
    preferredLevel: nameOf(customer.preferred_price_level) ?? nameOf(customer.preferredPriceLevel),
  };
}

export function mapItem(item: Untrusted<SalesOrderItem>): OrderItem {
  const product = record(item.product);
  return {
    id: text(item.id),
    name: str(product.name) ?? str(item.description) ?? 'Item',
    variant: nameOf(item.variant),
    qty: num(item.quantity),
    unit: str(item.unit) ?? str(product.base_unit),
    price: num(item.unit_price),
    discount: num(item.discount_amount),
    total: num(item.line_total),
    lots: mapLots(item),
    returned: num(item.returned_quantity),
    priceLevel: nameOf(item.price_level) ?? nameOf(item.priceLevel),
  };
}

/** A server names one lot, a device all of them. */
function mapLots(item: Untrusted<SalesOrderItem>): OrderLot[] {
  const batch = record(item.batch);
  const no = str(item.lot_number) ?? str(batch.lot_number) ?? str(batch.batch_no);
  const lots = [
    ...rows(item.batches).map((lot) => ({ no: str(lot.lot_number), expiry: str(lot.expiry_date) })),
    { no, expiry: str(batch.expiry_date) },
  ];
  return lots.filter((lot) => lot.no !== null || lot.expiry !== null);
}

function mapInvoice(invoice: Untrusted<OrderSettlement>): OrderInvoice {
  return {
    id: text(invoice.id),
    no: str(invoice.invoice_no),
    status: str(invoice.status) ?? 'draft',
    voidStatus: str(invoice.void_status),
    voidReason: str(invoice.void_reason),
    voidRequestedAt: str(invoice.void_requested_at),
    issueDate: str(invoice.issue_date),
    dueDate: str(invoice.due_date),
    total: num(invoice.total),
    paid: num(invoice.amount_paid),
    due: num(invoice.amount_due),
    payments: rows(invoice.payments).map(mapPayment),
  };
}

export function mapPayment(payment: Untrusted<OrderPaymentRecord>): OrderPayment {
  return {
    id: text(payment.id),
    method: nameOf(payment.payment_method) ?? nameOf(payment.paymentMethod) ?? 'Payment',
    amount: num(payment.amount),
    change: num(payment.change_amount),
    reference: str(payment.reference_no),
    date: str(payment.payment_date),
  };
}

export function mapCreditCheck(reply: unknown): OrderCreditCheck {
  const check = recordOf<CreditCheckResult>(reply);
  return {
    applicable: check.applicable === true,
    allowed: check.allowed !== false,
    limit: num(check.credit_limit),
    outstanding: num(check.outstanding),
    orderTotal: num(check.order_total),
    overBy: num(check.over_by),
  };
}
