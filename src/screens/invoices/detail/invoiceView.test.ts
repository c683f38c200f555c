import { expect, test } from 'vitest';

import { mapInvoiceDetail } from '@/client/orders/invoices';
import { onlineInvoiceHtml } from '@/printing/invoiceHtml';

import { invoiceBadges, invoiceBalance, invoiceFacts, invoiceTotals } from './invoiceView';

const TODAY = '2026-03-02';

const INVOICE = {
  id: 'i',
  invoice_no: 'INV-1',
  status: 'sent',
  issue_date: '2026-02-20',
  due_date: '2026-03-22',
  subtotal: 1000,
  total: 1000,
  amount_due: 1000,
  items: [{ description: 'Soap', quantity: 4, unit_price: 250, line_total: 1000 }],
};

test.each([
  ['open', {}, ['Sent'], 'Balance due', undefined],
  ['due yesterday', { due_date: '2026-03-01' }, ['Overdue'], 'Balance due', 'color-danger'],
  ['paid late', { status: 'paid', due_date: '2026-03-01', amount_due: 0 }, ['Paid'], 'Fully paid', 'color-success'],
  ['void', { status: 'void', amount_due: 0 }, ['Void'], 'Voided amount', 'color-text-muted'],
  ['asked to be void', { void_status: 'pending' }, ['Sent', 'Void Pending'], 'Balance due', undefined],
])('the head of an invoice that is %s', (_, changes, badges, label, tone) => {
  const invoice = mapInvoiceDetail({ ...INVOICE, ...changes });
  expect(invoiceBadges(invoice, TODAY).map((badge) => badge.label)).toEqual(badges);
  expect(invoiceBalance(invoice, TODAY)).toMatchObject({ label, tone });
});

test.each([
  [{}, 'Net 30'],
  [{ due_date: '2026-02-20' }, 'Due on receipt'],
  [{ due_date: null, terms: 'net_30' }, 'net 30'],
  [{ due_date: null }, null],
])('the terms of an invoice with %j', (changes, terms) => {
  expect(invoiceFacts(mapInvoiceDetail({ ...INVOICE, ...changes }), TODAY)[0]?.more).toBe(terms);
});

function cells(html: string): string[] {
  return [...html.matchAll(/<td[^>]*>(.*?)<\/td>/gs)].map(([, cell = '']) => cell.trim());
}

/** The figures of the printed lines, and of the sums below them. */
function printed(html: string) {
  const [items = '', sums = ''] = html.split('<table class="totals"');
  const pairs = cells(sums);
  return {
    lines: cells(items).filter((_, index) => index % 5 === 4),
    sums: Object.fromEntries(pairs.flatMap((label, index) => (index % 2 ? [] : [[label, pairs[index + 1]]]))),
  };
}

test.each([
  [
    'a tenth off the whole order',
    {
      discount_amount: 100,
      total: 900,
      items: [{ quantity: 4, unit_price: 250, discount_amount: 100, line_total: 900 }],
    },
    [
      ['Subtotal', 1000],
      ['Order discount', -100],
    ],
    { lines: ['₱1,000.00'], sums: { Subtotal: '₱1,000.00', Discount: '₱-100.00', 'TOTAL DUE': '₱900.00' } },
  ],
  [
    'something off a line',
    { subtotal: 950, total: 950, items: [{ quantity: 4, unit_price: 250, discount_amount: 50, line_total: 950 }] },
    [
      ['Subtotal', 1000],
      ['Line discounts', -50],
    ],
    { lines: ['₱950.00'], sums: { Subtotal: '₱950.00', 'TOTAL DUE': '₱950.00' } },
  ],
  [
    'shipping',
    { total: 1080.5, tax_amount: 107.14 },
    [
      ['Subtotal', 1000],
      ['Shipping', 80.5],
      ['VAT (included)', 107.14],
    ],
    { lines: ['₱1,000.00'], sums: { Subtotal: '₱1,000.00', Shipping: '₱80.50', 'TOTAL DUE': '₱1,080.50' } },
  ],
])('with %s, the page and the paper both add up from the lines to the total', (_, changes, totals, paper) => {
  const invoice = mapInvoiceDetail({ ...INVOICE, ...changes });
  expect(invoiceTotals(invoice).map(({ l, v }) => [l, v])).toEqual(totals);
  const html = onlineInvoiceHtml(invoice, { name: 'Corner Store' }, { delivery: false, header: true });
  expect(printed(html)).toMatchObject(paper);
});

test('the paper has the branch in its header and a stamp, and is only signed if it goes out with the goods', () => {
  const branch = { name: 'Cebu <2>', address_line1: 'Colon St.', city: 'Cebu', phone: '032' };
  const invoice = mapInvoiceDetail({ ...INVOICE, status: 'void', terms: 'net_30', branch });
  const tenant = { name: 'Corner Store', tin: '123', preferences: { print_show_branch_contact: true } };
  const paper = onlineInvoiceHtml(invoice, tenant, { delivery: false, header: true });
  for (const text of ['Cebu &lt;2&gt;', 'Colon St., Cebu', 'Tel: 032', 'SALES INVOICE', 'VOID', 'NET 30']) {
    expect(paper).toContain(text);
  }
  expect(paper).not.toContain('Delivered by');
  const receipt = onlineInvoiceHtml(invoice, tenant, { delivery: true, header: false });
  expect(receipt).toContain('Delivered by');
  expect(receipt).not.toContain('Cebu');
  const ownName = { ...tenant, preferences: { print_header_source: 'tenant' } };
  expect(onlineInvoiceHtml(invoice, ownName, { delivery: true, header: true })).toContain('Corner Store');
});
