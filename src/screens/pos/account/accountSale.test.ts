import { afterEach, beforeEach, expect, test } from 'vitest';

import { fetchCustomer, type CustomerSummary } from '@/client/customers/customers';
import { fetchCustomerApplicableCredits, type CreditNote } from '@/client/customers/creditNotes';
import { fetchOrder } from '@/client/orders/orders';
import { catalogApi } from '@/client/register/catalogApi';
import { quoteCart, type PaymentMethod } from '@/client/register/sales';
import type { PosCatalogProduct } from '@/rules/records/PosCatalogProduct';
import { cartActions, useCartStore } from '@/screens/pos/cart/useCartStore';
import { cartNow } from '@/screens/pos/checkout/cartNow';
import { quoteRequest } from '@/screens/pos/checkout/saleRequest';
import { buildDeliveryReceipt } from '@/printing/deliveryReceipt';
import { closeShift, openShift } from '@/testing/register';
import { refusal } from '@/testing/refusal';
import { openShop, type Shop } from '@/testing/shop';

import { chooseMethod, NEW_ACCOUNT_SALE, orderOf, readAccountSale, type AccountDraft } from './accountSale';
import { recordOrder } from './recordOrder';

const method = (id: PaymentMethod['type']): PaymentMethod => ({ id, name: id, type: id });
const METHODS = (['cash', 'card', 'bank', 'check'] as const).map(method);
const note = (id: string, remaining: number) => ({ id, remaining }) as CreditNote;

const bank = { bank: 'Island', accName: 'Ana', accNo: '12' };
const check = { ...bank, checkNo: '7', checkDate: '2026-03-02' };
const pay = (methodId: string, amount: string | null = null, more: Partial<AccountDraft> = {}) => ({
  payNow: true,
  methodId,
  amount,
  ...more,
});

test.each<[string, Partial<AccountDraft>, object, object]>([
  ['all of it on account', {}, {}, { due: 600, onAccount: 600, creditAfter: 400, blocked: null }],
  ['with shipping', { shipping: '40.5' }, {}, { total: 640.5, due: 640.5, creditAfter: 359.5 }],
  ['shipping that can’t be read', { shipping: '1.2.3' }, {}, { blocked: 'Enter shipping as an amount' }],
  ['no limit', {}, { creditLeft: null }, { creditAfter: null, blocked: null }],
  ['exactly the credit that is left', {}, { creditLeft: 600 }, { creditAfter: 0, blocked: null }],
  [
    'a centavo more',
    {},
    { creditLeft: 599.99 },
    { blocked: 'Over credit limit', hint: { text: 'Over credit limit — ₱599.99 available.' } },
  ],
  [
    'credit notes, used in their order',
    { credits: ['second', 'first'] },
    {},
    { credit: 600, due: 0, onAccount: 0, creditAfter: 400, blocked: null },
  ],
  [
    'a note counts against the limit once more',
    { credits: ['first'] },
    { creditLeft: 400 },
    { onAccount: 300, hint: { text: 'Over credit limit — ₱100.00 available.' } },
  ],
  [
    'a note that takes all that is left',
    { credits: ['first'] },
    { creditLeft: 200 },
    { hint: { text: 'Over credit limit — ₱0.00 available.' } },
  ],
  ['nothing chosen to pay with', { payNow: true }, {}, { blocked: 'Choose a payment method' }],
  ['cash that nobody typed', pay('cash', null, { credits: ['first'] }), {}, { amount: '300', paid: 300, change: 0 }],
  ['cash with change', pay('cash', '1,000'), { total: 640.5 }, { paid: 640.5, change: 359.5, onAccount: 0 }],
  ['cash with a third decimal', pay('cash', '600.006'), {}, { paid: 600, given: 600.01, change: 0.01 }],
  ['cash that can’t be read', pay('cash', '1.2.3'), {}, { blocked: 'Enter an amount', paid: 0 }],
  ['cash for a part', pay('cash', '100'), { creditLeft: 500 }, { onAccount: 500, creditAfter: 0, blocked: null }],
  ['cash of someone without credit', pay('cash'), { creditLeft: 0 }, { blocked: null }],
  ['a card for more than is due', pay('card', '600.02'), {}, { blocked: 'Amount is more than due' }],
  ['a card without its reference', pay('card'), {}, { blocked: 'Enter reference no.' }],
  ['a bank without details', pay('bank'), {}, { blocked: 'Fill bank name', hint: { color: 'color-warning' } }],
  ['a bank without its reference', pay('bank', null, bank), {}, { blocked: 'Enter reference no.' }],
  ['a check without its date', pay('check', null, { ...check, checkDate: '' }), {}, { blocked: 'Fill check date' }],
  ['a check with half a date', pay('check', null, { ...check, checkDate: '03/0' }), {}, { blocked: 'Fill check date' }],
  ['a whole check', pay('check', '250', check), {}, { paid: 250, onAccount: 350, blocked: null }],
])('%s', (_case, draft, facts, expected) => {
  const notes = [note('first', 300), note('second', 500)];
  const given = { total: 600, notes, methods: METHODS, creditLeft: 1000, ...facts };
  expect(readAccountSale({ ...NEW_ACCOUNT_SALE, ...draft }, given)).toMatchObject(expected);
});

test('typed cash is only kept when the method stays cash', () => {
  const draft = { ...NEW_ACCOUNT_SALE, ...pay('cash', '500') };
  expect(chooseMethod(draft, method('cash'), method('cash')).amount).toBe('500');
  expect(chooseMethod(draft, method('cash'), method('card')).amount).toBeNull();
});

let shop: Shop;
let products: PosCatalogProduct[];
let nena: string;
let shift: string;

beforeEach(async () => {
  shop = await openShop();
  shift = await openShift(shop);
  for (const product of [
    { name: 'Vitamins', selling_price: 224 },
    { name: 'Rice', selling_price: 450, tax_class: 'vat_exempt' },
  ]) {
    const { data } = await shop.api.post<{ id: string }>('/products', product);
    await shop.api.post('/inventory/adjustments', { product_id: data.id, quantity: 10, reason: 'Opening stock' });
  }
  products = (await catalogApi.getCatalogSyncPage('', 1)).data;
  const customer = { type: 'company', company_name: 'Aling Nena', credit_limit: 2500 };
  nena = (await shop.api.post<{ id: string }>('/customers', customer)).data.id;
  cartActions.clear();
});
afterEach(() => shop.close());

/** Rings up a product for the customer, and fills in the sheet. */
async function ringUp(name: string, customer: CustomerSummary, change: Partial<AccountDraft> = {}, edit = () => {}) {
  const product = products.find((other) => other.name === name);
  if (!product) throw new Error(`No ${name} in the catalogue.`);
  cartActions.clear();
  cartActions.setCustomer(customer);
  cartActions.addItem(product);
  edit();
  const cart = { ...cartNow(), customer };
  const quote = await quoteCart(quoteRequest(cart.lines, cart.discount, customer));
  const notes = await fetchCustomerApplicableCredits(nena);
  const draft = { ...NEW_ACCOUNT_SALE, ...change, credits: notes.map(({ id }) => id) };
  const methods = [{ id: 'pm_cash', name: 'Cash', type: 'cash' as const }];
  const facts = { total: quote.total_amount, notes, methods, creditLeft: customer.availableCredit };
  const reading = readAccountSale(draft, facts);
  return { ...cart, reading, order: orderOf(draft, reading, quote, cart) };
}

test('credit notes pay an order, and leave the credit that the sheet has announced', async () => {
  for (const amount of [200, 400]) {
    await shop.api.post('/credit-notes', { customer_id: nena, amount, reason: 'goodwill' });
  }
  const before = await fetchCustomer(nena);
  expect(before.availableCredit).toBe(3100);
  const sent = await ringUp('Rice', before);
  expect(sent.reading).toMatchObject({ due: 0, creditAfter: 2650, blocked: null });
  await recordOrder(sent);
  expect((await fetchCustomer(nena)).availableCredit).toBe(2650);
  expect(await fetchCustomerApplicableCredits(nena)).toMatchObject([{ remaining: 150 }]);
  expect(useCartStore.getState()).toMatchObject({ lines: [], customer: null, saleKey: null });
});

test('a senior pays no VAT on a line, and the delivery receipt shows whose card it was', async () => {
  const { data: discounts } = await catalogApi.getDiscountTypesSync('');
  const senior = discounts.find(({ code }) => code === 'SC') ?? null;
  const sent = await ringUp('Vitamins', await fetchCustomer(nena), {}, () => {
    cartActions.setLineDiscount(useCartStore.getState().lines[0]?.uid ?? '', senior, 'SC-1');
  });
  const { orderId } = await recordOrder(sent);
  expect(await fetchCustomer(nena)).toMatchObject({ balance: 160 });
  const sold = 'SELECT vat_exempt_sales, tax_amount, discount_id_number FROM orders';
  expect(await shop.db.all(sold)).toEqual([{ vat_exempt_sales: 20_000, tax_amount: 0, discount_id_number: 'SC-1' }]);
  const { data: order } = await shop.api.get<unknown>(`/orders/${orderId}`);
  expect(buildDeliveryReceipt(order)).toMatchObject({ customerIdNumber: 'SC-1' });
});

test('cash goes into the drawer; a refused order keeps its cart, and records nothing', async () => {
  const customer = await fetchCustomer(nena);
  const cash = { payNow: true, methodId: 'pm_cash', amount: '500' };
  const paid = await ringUp('Rice', customer, cash);
  const [one, other] = await Promise.all([recordOrder(paid), recordOrder(paid)]);
  expect(other.orderId).toBe(one.orderId);
  expect(await fetchOrder(one.orderId)).toMatchObject({ total: 450, due: 0, invoice: { payments: [{ change: 50 }] } });

  const late = await ringUp('Rice', customer, cash);
  await shop.api.post(`/customers/${nena}/credit/hold`, { hold: true, reason: 'Check bounced' });
  const why =
    'Aling Nena is on credit hold and cannot be given new orders. Reason: Check bounced. ' +
    "Lift the hold from the customer's credit account to continue.";
  await expect(recordOrder(late)).rejects.toMatchObject(refusal(why, 'customer_id'));
  expect(useCartStore.getState()).toMatchObject({ lines: [{ qty: 1 }], customer, saleKey: late.key });
  expect(await shop.db.all('SELECT id FROM orders')).toHaveLength(1);
  expect((await closeShift(shop, shift)).summary).toMatchObject({ expected_cash: 450 });
});
