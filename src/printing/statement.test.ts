import { afterEach, beforeEach, expect, test } from 'vitest';

import { fetchArStatement } from '@/client/customers/credit';
import { fetchCustomerDetail } from '@/client/customers/customers';
import { peso } from '@/rules/fmt';
import { addCustomer, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { statementHtml } from './statementHtml';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: '2026-02-10T10:00:00+08:00' });
  await addCustomer(shop.db, 'ana cruz', { mobile: '0917' });
  await addProduct(shop.db, 'soap', { onHand: 100, tax_class: 'vat_exempt' });
});
afterEach(() => shop.close());

/** Of every kind, the payment for a day of the month before. */
async function fillAccount(): Promise<void> {
  const { api } = shop;
  const items = [{ product_id: 'soap', quantity: 1, unit_price: 100.1 }];
  await api.post('/orders/complete', { customer_id: 'ana cruz', items });
  shop.at('2026-03-02T10:00:00+08:00');
  const adjustment = { amount: 50, description: 'Old <debt>' };
  await api.post('/customers/ana cruz/credit/adjust', adjustment);
  await api.post('/credit-notes', { customer_id: 'ana cruz', amount: 20, reason: 'damaged_goods' });
  const cash = { payment_method_id: 'pm_cash', payment_date: '2026-02-20' };
  await api.post('/payments/customers/ana cruz/allocate', { amount: 30, ...cash });
  const { data } = await api.post('/payments/customers/ana cruz/allocate', { amount: 10, ...cash });
  await api.post(`/payments/${data.data[0].id}/void`, { void_reason: 'Bounced' });
}

/** The cells of the rows of a printed table. */
function cellsOf(html: string): string[][] {
  const [, body = ''] = /<tbody>(.*)<\/tbody>/s.exec(html) ?? [];
  return [...body.matchAll(/<tr>(.*?)<\/tr>/gs)].map(([, row = '']) =>
    [...row.matchAll(/<td[^>]*>(.*?)<\/td>/gs)].map(([, cell = '']) => cell),
  );
}

function amount(cell = ''): number {
  return Number(cell.replace(/[₱,]/g, '').replace('−', '-'));
}

test('on the printed statement each balance follows from the row above, and the last is owed', async () => {
  await fillAccount();
  const [customer, ledger] = [await fetchCustomerDetail('ana cruz'), await fetchArStatement('ana cruz')];
  const html = statementHtml(customer, ledger, { name: 'Corner Store', tin: '123', vat_registered: true });
  const rows = cellsOf(html);
  expect(rows.map(([date, type]) => `${date} ${type}`)).toEqual([
    '02/10/2026 charge',
    '02/20/2026 payment',
    '02/20/2026 payment',
    '03/02/2026 adjustment',
    '03/02/2026 credit note',
    '03/02/2026 reversal',
  ]);
  let balance = 0;
  for (const [, , , charge, credit, after] of rows) {
    balance += amount(charge) - amount(credit);
    expect(amount(after)).toBeCloseTo(balance, 5);
  }
  expect(balance).toBeCloseTo(customer.balance, 5);
  expect(html).toContain(`<td class="num">${peso(customer.balance)}</td>`);
  for (const text of ['Old &lt;debt&gt;', 'CN-000001 · damaged goods', 'VAT Reg. TIN: 123', '0917']) {
    expect(html).toContain(text);
  }
});

test('a month joins the next, also after a payment for a day of it was recorded late', async () => {
  await fillAccount();
  const [february, march] = [
    await fetchArStatement('ana cruz', '2026-02-01', '2026-02-28'),
    await fetchArStatement('ana cruz', '2026-03-01', '2026-03-31'),
  ];
  expect([february.opening, february.closing, march.closing]).toEqual([0, 60.1, 100.1]);
  expect(march.opening).toBe(february.closing);
  expect((await fetchCustomerDetail('ana cruz')).balance).toBe(march.closing);
});

test('a shop that wants it is found by address, and an account may be empty', () => {
  const tenant = { name: 'Corner Store', address: '1 Mabini', city: 'Pasig', phone: '555', tin: '9' };
  const nobody = { name: 'Ana', phone: null, address: '' };
  const nothing = { opening: 0, closing: 0, charges: 0, payments: 0, entries: [] };
  const shown = statementHtml(nobody, nothing, { ...tenant, preferences: { print_show_branch_contact: true } });
  expect(shown).toContain('1 Mabini, Pasig');
  expect(shown).toContain('No activity.');
  const hidden = statementHtml(nobody, nothing, tenant);
  expect(hidden).not.toContain('1 Mabini');
  expect(hidden).toContain('Non-VAT TIN: 9');
});
