import { afterEach, beforeEach, expect, test } from 'vitest';

import { queryClient } from '@/client/cache/queryClient';
import { RECEIVINGK } from '@/client/cache/queryKeys';
import { sendTry } from '@/client/cache/sendTry';
import { fetchCredit, fetchInvoiceStatement } from '@/client/customers/credit';
import { saveCreditSettings, settingsDraft } from '@/client/customers/creditSettings';
import { fetchCustomer, fetchCustomerDetail, fetchCustomers } from '@/client/customers/customers';
import { phDayKey } from '@/rules/businessTime';
import { LOST } from '@/testing/failures';
import { addCustomer, addProduct } from '@/testing/rows';
import { openServerShop } from '@/testing/serverShop';

import { fetchInvoice, generateInvoice, shippingOf } from './invoices';
import { completeOrder, createDraftOrder, saveOrder, shipsFrom, type OrderInput } from './newOrder';
import { fetchCreditCheck, fetchOrder, setOrderStatus } from './orders';

let shop: Awaited<ReturnType<typeof openServerShop>>;
beforeEach(async () => {
  shop = await openServerShop();
  await addCustomer(shop.db, 'ana', { name: 'Ana Cruz' });
  await addProduct(shop.db, 'soap', { onHand: 100 });
});
afterEach(() => shop.close());

const ORDER: OrderInput = {
  customerId: 'ana',
  orderDate: null,
  expectedDeliveryDate: null,
  notes: '',
  shippingAmount: 150.25,
  lines: [
    {
      productId: 'soap',
      variantId: null,
      productBatchId: null,
      quantity: 2,
      sellUom: 'base',
      unitPrice: 100,
      priceLevelId: null,
      discountAmount: 20,
      discount: { type: 'pct', value: 10 },
    },
  ],
};

test('shipping is owed like the goods, from the draft to the invoice', async () => {
  const draft = await createDraftOrder(ORDER, 'draft');
  expect(draft.total).toBe(330.25);
  expect(await fetchCreditCheck(draft.orderId)).toMatchObject({ orderTotal: 330.25 });
  await setOrderStatus(draft.orderId, 'confirmed');
  expect(await fetchOrder(draft.orderId)).toMatchObject({ invoice: null, subtotal: 180, shipping: 150.25 });
  expect(await fetchInvoiceStatement('ana')).toMatchObject({ invoiced: 0, invoices: [] });
  await generateInvoice(draft.orderId);
  const { invoice } = await fetchOrder(draft.orderId);
  const issued = await fetchInvoice(invoice?.id ?? '');
  expect(issued).toMatchObject({ total: 330.25, amountDue: 330.25 });
  expect(shippingOf(issued)).toBe(150.25);
  const { invoiced, invoices } = await fetchInvoiceStatement('ana');
  expect([invoiced, invoices.map(({ id }) => id)]).toEqual([330.25, [issued.id]]);
  const sold = await completeOrder(ORDER, 'sold');
  expect(await completeOrder(ORDER, 'sold')).toEqual(sold);
  expect(sold.total).toBe(330.25);
  expect(await fetchCustomer('ana')).toMatchObject({ balance: 660.5 });
});

test('who pays on delivery owes at once', async () => {
  const settings = settingsDraft(await fetchCredit('ana'));
  await saveCreditSettings('ana', { ...settings, paymentTerms: 'cod', reason: 'Pays the driver' });
  expect(await fetchCredit('ana')).toMatchObject({ terms: 'cod' });
  expect(await fetchCustomerDetail('ana')).toMatchObject({ terms: 'cod' });
  const { invoiceId, orderId } = await completeOrder(ORDER, 'key');
  const { dueDate, terms } = await fetchInvoice(invoiceId);
  expect(phDayKey(dueDate ?? '')).toBe(phDayKey(Date.now()));
  expect(terms).toBe('cod');
  expect((await fetchOrder(orderId)).customer?.meta).toContain('Cash on delivery');
});

test('a blocked customer shows as such and gets no orders', async () => {
  await shop.api.put('/customers/ana', { is_blocked: true });
  expect((await fetchCustomers(1, '')).rows).toMatchObject([{ isBlocked: true, daysPastDue: 0 }]);
  await expect(completeOrder(ORDER, 'key')).rejects.toMatchObject({ status: 422 });
});

test('an order tells where it ships from', async () => {
  const { data: store } = await shop.api.post('/inventory/warehouses', { name: 'Back room' });
  const { orderId } = await createDraftOrder({ ...ORDER, warehouseId: store.id }, 'draft');
  expect(await fetchOrder(orderId)).toMatchObject({ warehouse: 'Back room', branch: expect.any(String) });
});

const [MAIN, BODEGA, SHOP] = [
  { id: 'main', name: 'Main' },
  { id: 'bodega', name: 'Bodega' },
  { id: 'shop', name: 'Shop' },
];

test.each([
  ['the chosen one', [MAIN, BODEGA], 'bodega'],
  ['the chosen one, while nobody knows the others', [], 'bodega'],
  ['the only one left after the chosen one was switched off', [MAIN], 'main'],
  ['the one of the branch, if there are others', [MAIN, SHOP], null],
])('an order ships from %s', (_, warehouses, id) => expect(shipsFrom('bodega', warehouses)).toBe(id));

test('an order without an answer is the same when it is sent again before the warehouses are known', async () => {
  const { data: store } = await shop.api.post('/inventory/warehouses', { name: 'Back room' });
  queryClient.setQueryData(RECEIVINGK.warehouses, [store]);
  const sold = { order: ORDER, isDraft: true };
  const lost = sendTry('order', sold, async (input, key) => {
    await saveOrder(input, key);
    throw LOST;
  });
  await expect(lost).rejects.toThrow();
  queryClient.clear();
  const { orderId } = await sendTry('order', sold, saveOrder);
  expect(await fetchOrder(orderId)).toMatchObject({ warehouse: 'Back room' });
  expect(await shop.db.all('SELECT id FROM orders')).toHaveLength(1);
});
