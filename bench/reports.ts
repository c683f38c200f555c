import { buildSalesPrint, fetchSalesPrintData } from '@/printing/reports/salesPrint';
import { DAY, phDayKey } from '@/rules/businessTime';

import { fillShop } from './tools/fillShop';
import { measure } from './tools/measure';

const { api, db } = await fillShop({ products: 10_000 });
const month = daysAgo(30);

/** The least that a report over these tables can do. All of their rows are from this year. */
async function addUp(...columns: string[]) {
  for (const column of columns) await db.all(`SELECT sum(${column}`);
}

const SALES = 'total_amount) FROM pos_transactions';
const SALE_LINES = 'discount_amount) FROM pos_transaction_items';
const SALE_PAYMENTS = 'amount) FROM pos_payments';
const ORDERS = 'total_amount) FROM orders';
const ORDER_LINES = 'discount_amount) FROM order_items';
const PAYMENTS = 'amount) FROM payments';
const LEDGER = 'debit - credit) FROM customer_ar_ledger';

const reports = [
  { name: 'sales summary of a year', url: 'sales', sums: [SALES, ORDERS, PAYMENTS] },
  { name: 'payment methods of a year', url: 'sales/payment-methods', sums: [SALES, SALE_PAYMENTS, PAYMENTS] },
  { name: 'revenue chart of a year', url: 'sales/chart', sums: [SALES, PAYMENTS] },
  { name: 'discounts of a year', url: 'discounts', sums: [SALES, SALE_LINES, ORDERS, ORDER_LINES] },
  { name: 'aging summary', url: 'aging/summary', sums: [LEDGER, ORDERS] },
  { name: 'aging by customer', url: 'aging/by-customer', sums: [LEDGER, ORDERS] },
  { name: 'aging, one page', url: 'aging/invoices', sums: [LEDGER, ORDERS] },
  { name: 'customer balances', url: 'customers/balances/summary', sums: [LEDGER, ORDERS] },
  { name: 'customer balances, one page', url: 'customers/balances', sums: [LEDGER, ORDERS] },
];
for (const { name, url, sums } of reports) {
  await measure(name, {
    runs: 5,
    work: () => api.get(`/reports/${url}`, { params: { from: phDayKey(daysAgo(365)) } }),
    floor: () => addUp(...sums),
  });
}

const [paid = { first: 0 }] = await db.all<{ first: number }>(
  'SELECT min(rowid) AS first FROM pos_payments WHERE created_at >= ?',
  [month],
);
await measure('print data of a month', {
  work: () => api.get('/reports/sales/print-data', { params: { from: phDayKey(month) } }),
  async floor() {
    await db.all('SELECT * FROM pos_transactions WHERE transacted_at >= ?', [month]);
    await db.all('SELECT * FROM orders WHERE order_date >= ?', [month]);
    await db.all('SELECT * FROM payments WHERE paid_at >= ?', [month]);
    await db.all('SELECT sum(amount) FROM pos_payments WHERE rowid >= ?', [paid.first]);
  },
});

const quarter = { from: phDayKey(daysAgo(89)), to: phDayKey(daysAgo(0)) };
await measure('sales print of 90 days', {
  runs: 5,
  work: async () =>
    buildSalesPrint(await fetchSalesPrintData(quarter.from, quarter.to), { printedAt: new Date().toISOString() }),
  floor: () => api.get('/reports/sales/print-data', { params: quarter }),
});

const lists = [
  { name: 'collections, one page', url: '/reports/sales/ar-payments', table: 'payments', at: 'paid_at' },
  { name: 'returns, one page', url: '/returns', table: 'order_returns', at: 'created_at' },
  { name: 'expenses, one page', url: '/expenses', table: 'expenses', at: 'expense_date' },
];
for (const { name, url, table, at } of lists) {
  await measure(name, {
    work: () => api.get(url),
    async floor() {
      await db.all(`SELECT count(*) FROM ${table}`);
      await db.all(`SELECT * FROM ${table} ORDER BY ${at} DESC LIMIT 25`);
    },
  });
}

function daysAgo(days: number): string {
  return new Date(Date.now() - days * DAY).toISOString();
}
