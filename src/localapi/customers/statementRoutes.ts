import { requirePermission } from '@/localapi/core/guards';
import { dayWindow } from '@/localapi/core/params';
import { END } from '@/localapi/core/readInParts';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { CreditStatement, CustomerStatement } from '@/rules/records/CreditAccount';
import { pesos } from '@/rules/money';

import { customerRef } from './customerRecord';
import { findCustomer } from './customers';
import { entryRecord, listEntries } from './ledgerEntries';
import { orderDocRaw, type OrderRow } from './orderAccount';

export function registerStatements(router: Router): void {
  router.get('/customers/:id/credit/statement', showLedger);
  router.get('/customers/:id/statement', showStatement);
}

async function showLedger(context: RouteContext): Promise<CreditStatement> {
  requirePermission(context, 'customers.read');
  const { db, params, query } = context;
  const { id } = await findCustomer(db, params.id);
  const { from = '', to = END } = dayWindow(query.from, query.to);
  const [[before], entries] = await Promise.all([
    db.all<{ balance: number }>(
      `SELECT ifnull(sum(debit - credit), 0) AS balance FROM customer_ar_ledger
      WHERE customer_id = ? AND transaction_date < ?`,
      [id, from],
    ),
    listEntries(db, id, 'WHERE transaction_date >= ? AND transaction_date < ?', [from, to]),
  ]);
  const opening = before?.balance ?? 0;
  return {
    opening_balance: pesos(opening),
    closing_balance: pesos(entries.at(-1)?.balance ?? opening),
    summary: {
      total_charges: pesos(entries.reduce((sum, { debit }) => sum + debit, 0)),
      total_payments: pesos(entries.reduce((sum, { credit }) => sum + credit, 0)),
    },
    entries: entries.map(entryRecord),
  };
}

async function showStatement(context: RouteContext): Promise<CustomerStatement> {
  requirePermission(context, 'customers.read');
  const { db, params } = context;
  const customer = await findCustomer(db, params.id);
  const [orders, payments] = await Promise.all([
    db.all<OrderRow>("SELECT * FROM orders WHERE customer_id = ? AND status <> 'pending' ORDER BY order_date, rowid", [
      customer.id,
    ]),
    db.all<CustomerStatement['payments'][number]>(
      `SELECT id, payment_no, paid_at AS payment_date, amount / 100.0 AS amount, status FROM payments
      WHERE customer_id = ? AND status = 'completed' ORDER BY paid_at, rowid`,
      [customer.id],
    ),
  ]);
  const posted = orders.filter(({ status }) => status !== 'cancelled');
  return {
    customer: customerRef(customer),
    total_invoiced: pesos(posted.reduce((sum, order) => sum + order.total_amount, 0)),
    total_paid: pesos(posted.reduce((sum, order) => sum + order.amount_paid, 0)),
    balance: pesos(customer.current_balance),
    invoices: orders.map(orderDocRaw),
    payments,
  };
}
