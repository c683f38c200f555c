import type { AppDbTx } from '@/devicedb/AppDb';
import { orderDue, type OrderRow } from '@/localapi/customers/orderAccount';
import type { Instant } from '@/rules/businessTime';
import type { Centavos } from '@/rules/money';

/** An order line. Amounts are in centavos, quantities in the unit that was sold. */
export interface OrderItem {
  id: string;
  productId: string;
  productName: string;
  unit: string | null;
  sellUom: string | null;
  quantity: number;
  unitPrice: Centavos;
  discountAmount: Centavos;
  lineTotal: Centavos;
  returnedQty: number;
}

/** The part of a payment that went to an order. */
export interface PaymentOfOrder {
  id: string;
  paymentNo: string | null;
  amount: Centavos;
  changeAmount: Centavos;
  paidAt: string;
  methodName: string;
  referenceNo: string | null;
  receiverName: string | null;
  status: 'completed';
}

/** The part of a credit note that was applied to an order. The amount is in centavos. */
export interface CreditOfOrder {
  id: string;
  cnNo: string | null;
  amount: Centavos;
  appliedAt: string;
}

/** An order as a printable invoice, with amounts in centavos. Null if there is no such order. */
export async function getOrderDocument(db: AppDbTx, id: string, at: Instant = Date.now()) {
  const [order] = await db.all<OrderRow & Record<'customerName' | 'customerAddress' | 'customerPhone', string | null>>(
    `SELECT orders.*, name AS customerName, address AS customerAddress, phone AS customerPhone
    FROM orders JOIN customers ON customers.id = customer_id WHERE orders.id = ?`,
    [id],
  );
  if (!order) return null;
  const [items, payments, credits] = await Promise.all([
    listOrderItems(db, id),
    listOrderPayments(db, id),
    listOrderCredits(db, id),
  ]);
  const { order_no: number, customerName, customerAddress, customerPhone } = order;
  const dueDate = order.due_date ?? order.order_date;
  const balance = orderDue(order);
  const settled = order.status === 'cancelled' ? 'void' : 'paid';
  return {
    id,
    orderId: id,
    invoiceNo: number,
    orderNo: number,
    customerId: order.customer_id,
    customerName,
    customerAddress,
    customerPhone,
    issueDate: order.order_date,
    dueDate,
    total: order.total_amount,
    paid: order.amount_paid,
    balance,
    status: balance > 0 ? 'open' : settled,
    overdue: balance > 0 && Date.parse(dueDate) < new Date(at).getTime(),
    terms: order.terms ?? 'cod',
    subtotal: order.subtotal,
    discountAmount: order.discount_amount,
    taxAmount: order.tax_amount,
    vatableSales: order.vatable_sales,
    vatExemptSales: order.vat_exempt_sales,
    zeroRatedSales: order.zero_rated_sales,
    voidReason: order.void_reason,
    notes: order.notes,
    deliveryDate: order.delivery_date,
    items,
    payments,
    credits,
  };
}

export function listOrderItems(db: AppDbTx, orderId: string): Promise<OrderItem[]> {
  return db.all(
    `SELECT id, product_id AS productId, product_name AS productName, unit, sell_uom AS sellUom, quantity,
      unit_price AS unitPrice, discount_amount AS discountAmount, line_total AS lineTotal,
      (SELECT total(qty) FROM order_return_items JOIN order_returns ON order_returns.id = return_id
        WHERE order_item_id = order_items.id AND status = 'completed') AS returnedQty
    FROM order_items WHERE order_id = ? ORDER BY rowid`,
    [orderId],
  );
}

export function listOrderPayments(db: AppDbTx, orderId: string): Promise<PaymentOfOrder[]> {
  return db.all(
    `SELECT payments.id, payment_no AS paymentNo, allocations.amount, change_amount AS changeAmount,
      paid_at AS paidAt, ifnull(method_name, method) AS methodName, reference_no AS referenceNo,
      users.name AS receiverName, status
    FROM payment_allocations allocations
    JOIN payments ON payments.id = payment_id
    LEFT JOIN users ON users.id = received_by
    WHERE order_id = ? AND status = 'completed'
    ORDER BY paid_at, payments.rowid`,
    [orderId],
  );
}

export function listOrderCredits(db: AppDbTx, orderId: string): Promise<CreditOfOrder[]> {
  return db.all(
    `SELECT applications.id, cn_no AS cnNo, applications.amount, applied_at AS appliedAt
    FROM credit_applications applications LEFT JOIN credit_notes ON credit_notes.id = credit_note_id
    WHERE order_id = ? ORDER BY applied_at, applications.rowid`,
    [orderId],
  );
}
