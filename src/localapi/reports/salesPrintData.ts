import type { AppDbTx } from '@/devicedb/AppDb';
import { readInParts } from '@/localapi/core/readInParts';
import { POSTED_SQL } from '@/localapi/customers/orderAccount';
import { recordedExpenses } from '@/localapi/expenses/expenses';
import { expenseTotals } from '@/localapi/expenses/expenseTotals';
import { type Centavos, pesos } from '@/rules/money';
import type { PrintedCollection, PrintedReturn, PrintedSale, SalesPrintData } from '@/rules/records/ReportRecords';

import { arPaymentFilter, arPaymentsSql, type ArPaymentRow } from './arPayments';
import type { ReportWindow } from './dayRange';
import { paymentMethodTotals, type MethodTotal } from './paymentMethodTotals';
import { salesTotals, type SalesTotals } from './salesTotals';

type PrintedSaleRow = Pick<PrintedSale, 'reference' | 'datetime' | 'customer' | 'user_name' | 'source_type'> & {
  amount: Centavos;
  paid: Centavos;
};

/** Everything that the printed sales report shows. */
export async function salesPrintData(
  db: AppDbTx,
  { fromDay, toDay, ...window }: ReportWindow & { fromDay: string; toDay: string },
): Promise<SalesPrintData> {
  const [totals, expenses, sales, returns, orderReturns, collections, methods] = await Promise.all([
    salesTotals(db, window),
    expenseTotals(db, recordedExpenses(window)),
    printedSales(db, window),
    posReturns(db, window),
    orderRefunds(db, window),
    printedCollections(db, window),
    paymentMethodTotals(db, window),
  ]);
  return {
    from: fromDay,
    to: toDay,
    modules: { invoices: true, pos: true, pharmacy: false, abc: false },
    summary: summaryRecord(totals, expenses.total),
    transactions: sales,
    returns,
    orderReturns,
    ar_payments: collections,
    methods: methodShares(methods),
  };
}

function summaryRecord(totals: SalesTotals, expenses: number): SalesPrintData['summary'] {
  return {
    total_revenue: pesos(totals.revenue),
    ar_gross: pesos(totals.arGross),
    order_returns: pesos(totals.orderRefunds),
    pos_gross: pesos(totals.posGross),
    pos_returns: pesos(totals.posReturns),
    pos_credit_notes: 0,
    loyalty_points_redeemed: 0,
    credit_notes_redeemed: pesos(totals.creditNotesRedeemed),
    total_invoiced: pesos(totals.ordered),
    outstanding_ar: pesos(totals.outstandingAr),
    no_of_invoices: totals.orderCount,
    no_of_pos: totals.posCount,
    breakdown: { ar_collections: pesos(totals.ar), pos: pesos(totals.pos) },
    total_expenses: pesos(expenses),
    net_profit: pesos(totals.revenue - expenses),
  };
}

/** Register sales and orders, oldest first. */
async function printedSales(db: AppDbTx, window: ReportWindow): Promise<PrintedSale[]> {
  const sales = await readInParts<PrintedSaleRow>(
    db,
    'pos_transactions',
    window,
    `SELECT 'pos' AS source_type, transaction_no AS reference, transacted_at AS datetime,
      coalesce(customers.name, customer_name, 'Walk-in') AS customer, ifnull(users.name, '') AS user_name,
      total_amount AS amount, total_amount - amount_charged_to_account AS paid
    FROM pos_transactions sales
    LEFT JOIN customers ON customers.id = customer_id
    LEFT JOIN users ON users.id = cashier_id
    WHERE sales.status = 'completed' AND transacted_at >= ?1 AND transacted_at < ?2
    UNION ALL
    SELECT 'order', ifnull(order_no, ''), order_date, ifnull(customers.name, ''), ifnull(users.name, ''), total_amount,
      amount_paid
    FROM orders
    LEFT JOIN customers ON customers.id = customer_id
    LEFT JOIN users ON users.id = created_by
    WHERE ${POSTED_SQL} AND order_date >= ?1 AND order_date < ?2
    ORDER BY datetime`,
  );
  return sales.map(printedSale);
}

function printedSale(sale: PrintedSaleRow): PrintedSale {
  return {
    ...sale,
    source: sale.source_type === 'pos' ? 'POS' : 'Order',
    amount: pesos(sale.amount),
    paid: pesos(sale.paid),
    credit_note: 0,
    loyalty_points: 0,
    payment_status: paymentStatus(sale),
  };
}

function paymentStatus({ amount, paid }: PrintedSaleRow): PrintedSale['payment_status'] {
  if (paid >= amount) return 'paid';
  return paid > 0 ? 'partial' : 'unpaid';
}

/** Cash refunds at the register. */
async function posReturns(db: AppDbTx, { from, to }: ReportWindow): Promise<PrintedReturn[]> {
  return db.all<PrintedReturn>(
    `SELECT ifnull(return_no, '') AS reference, returns.created_at AS datetime,
      coalesce(customers.name, customer_name, '') AS customer, ifnull(users.name, '') AS user_name,
      ifnull(transaction_no, '') AS sale_reference, reason, refund_amount / 100.0 AS amount
    FROM pos_returns returns
    LEFT JOIN pos_transactions sales ON sales.id = sale_id
    LEFT JOIN customers ON customers.id = returns.customer_id
    LEFT JOIN users ON users.id = processed_by
    WHERE refund_method = 'cash' AND returns.created_at >= ? AND returns.created_at < ?
    ORDER BY datetime`,
    [from, to],
  );
}

/** Refunds for returned orders. */
async function orderRefunds(db: AppDbTx, { from, to }: ReportWindow): Promise<PrintedReturn[]> {
  return db.all<PrintedReturn>(
    `SELECT ifnull(return_no, '') AS reference, returns.created_at AS datetime, ifnull(customers.name, '') AS customer,
      ifnull(users.name, '') AS user_name, ifnull(order_no, '') AS sale_reference, reason, amount / 100.0 AS amount
    FROM order_returns returns
    LEFT JOIN orders ON orders.id = order_id
    LEFT JOIN customers ON customers.id = returns.customer_id
    LEFT JOIN users ON users.id = processed_by
    WHERE returns.status = 'completed' AND credit_action = 'refund'
      AND returns.created_at >= ? AND returns.created_at < ?
    ORDER BY datetime`,
    [from, to],
  );
}

async function printedCollections(db: AppDbTx, window: ReportWindow): Promise<PrintedCollection[]> {
  const { where, params } = arPaymentFilter(window);
  const all = [-1, 0];
  const payments = await db.all<ArPaymentRow>(arPaymentsSql(where), [...params, ...all]);
  return payments.map((payment) => ({
    reference: payment.payment_no ?? payment.id,
    datetime: payment.paid_at,
    customer: payment.customer ?? '',
    applied_to: payment.orders ?? 'On account',
    method: payment.method_name ?? payment.method,
    amount: pesos(payment.amount),
  }));
}

function methodShares(methods: readonly MethodTotal[]): SalesPrintData['methods'] {
  const sum = methods.reduce((whole, { total }) => whole + total, 0);
  return methods.map(({ name, total }) => ({
    label: name,
    amount: pesos(total),
    percentage: sum > 0 ? (total / sum) * 100 : 0,
  }));
}
