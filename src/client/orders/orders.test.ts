import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { fetchCustomer } from '@/client/customers/customers';
import { mapReceiptDetail } from '@/client/inventory/goodsReceipts';
import { setActiveMode } from '@/rules/activeMode';
import { termsLabel } from '@/rules/paymentTerms';
import { record } from '@/rules/wire';
import { addCustomer, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { mapInvoiceDetail } from './invoices';
import { completeOrder, completeOrderBody, createDraftOrder, draftOrderBody, type OrderInput } from './newOrder';
import {
  activeInvoice,
  deleteOrder,
  fetchCreditCheck,
  fetchOrder,
  fetchOrders,
  mapOrder,
  setOrderStatus,
  voidOrder,
} from './orders';
import { approveOrderReturn, fetchOrderReturns, mapReturns, rejectOrderReturn } from './returnHistory';

let shop: Shop;
beforeEach(async () => {
  setActiveMode('offline');
  shop = await openShop();
  await addCustomer(shop.db, 'ana', { name: 'Ana Cruz', customer_no: 'C-1', mobile: '0917', credit_limit: 50_000 });
  await addProduct(shop.db, 'soap', { onHand: 100, base_unit: 'pc', tax_class: 'vat_exempt' });
});
afterEach(async () => {
  setActiveMode(null);
  await shop.close();
});

const LINE: OrderInput['lines'][number] = {
  productId: 'soap',
  variantId: null,
  productBatchId: null,
  quantity: 1,
  sellUom: 'base',
  unitPrice: 20.5,
  priceLevelId: null,
  discount: { type: 'pct', value: 5 },
  discountAmount: 1.03,
};
const ORDER: OrderInput = {
  customerId: 'ana',
  lines: [LINE],
  orderDate: '2026-03-02',
  expectedDeliveryDate: null,
  notes: ' ',
};
const EVERYTHING = { status: '', search: '', from: '', to: '', page: 1 };

test('an order is kept as a draft, confirmed and voided, and reads the same in the list', async () => {
  const { orderId, orderNo, total } = await createDraftOrder(ORDER, 'first');
  expect(total).toBe(19.47);
  expect(await createDraftOrder(ORDER, 'first')).toEqual({ orderId, orderNo, total });
  expect(await fetchOrder(orderId)).toMatchObject({
    no: orderNo,
    status: 'pending',
    customer: { name: 'Ana Cruz', meta: 'C-1 · 0917 · Due in 30 days' },
    items: [{ name: 'soap', unit: 'pc', qty: 1, price: 20.5, discount: 1.03, total: 19.47 }],
    createdBy: 'Owner',
    invoice: null,
  });
  expect(await fetchCreditCheck(orderId)).toMatchObject({
    applicable: true,
    allowed: true,
    limit: 500,
    orderTotal: 19.47,
  });

  await setOrderStatus(orderId, 'confirmed');
  const confirmed = await fetchOrder(orderId);
  expect(activeInvoice(confirmed)).toMatchObject({ id: orderId, no: orderNo, status: 'sent', due: 19.47 });

  await voidOrder(orderId, ' Wrong customer ');
  const voided = await fetchOrder(orderId);
  expect(voided).toMatchObject({ status: 'cancelled', invoice: { status: 'void', voidReason: 'Wrong customer' } });
  expect(activeInvoice(voided)).toBeNull();
  const { rows } = await fetchOrders({ ...EVERYTHING, status: 'cancelled', search: 'cruz', from: '2026-03-02' });
  expect(rows).toMatchObject([{ id: orderId, no: orderNo, customerName: 'Ana Cruz', total: 19.47 }]);
});

test('a draft and a completed order cost the same, and a deleted draft is gone', async () => {
  expect(await completeOrder(ORDER, 'sold')).toMatchObject({ total: 19.47 });
  const { orderId } = await createDraftOrder(ORDER, 'draft');
  await deleteOrder(orderId);
  expect((await fetchOrders(EVERYTHING)).total).toBe(1);
  expect(await fetchCustomer('ana')).toMatchObject({ name: 'Ana Cruz', creditLimit: 500, balance: 19.47 });
});

test.each([
  ['the invoice', { total: 18.5 }, 18.5],
  ['the order', null, 19.47],
])('a completed order costs what %s says', async (_which, invoice, total) => {
  const reply = { data: { data: { order: { id: 'o1', total: 19.47 }, invoice } } };
  const post = vi.spyOn(shop.api, 'post').mockResolvedValue(reply);
  expect(await completeOrder(ORDER, 'sold')).toMatchObject({ orderId: 'o1', total });
  post.mockRestore();
});

test('a return has no number until it is approved, and says who decided', async () => {
  const { orderId } = await completeOrder({ ...ORDER, lines: [{ ...LINE, quantity: 3 }] }, 'sold');
  const [item] = (await fetchOrder(orderId)).items;
  const goods = [{ order_item_id: item?.id, quantity_returned: 1, condition: 'good', is_restockable: true }];
  await shop.api.post(`/orders/${orderId}/returns`, {
    reason: 'damaged',
    credit_action: 'account_credit',
    items: goods,
  });
  await shop.db.run("UPDATE order_returns SET status = 'pending', return_no = NULL, approved_by = NULL");
  const [waiting] = (await fetchOrderReturns(orderId)).rows;
  expect(waiting).toMatchObject({
    no: 'Return',
    approval: 'pending',
    approvedBy: null,
    items: [{ name: 'soap', qty: 1 }],
  });

  await expect(rejectOrderReturn(orderId, waiting?.id ?? '', ' ')).rejects.toThrow();
  await approveOrderReturn(orderId, waiting?.id ?? '');
  expect(await fetchOrderReturns(orderId)).toMatchObject({
    rows: [{ approval: 'approved', approvedBy: 'Owner', no: expect.stringMatching(/\d/) }],
    count: 1,
  });
});

const OFF = { discount_amount: 1.03 };

test.each<[string, Partial<OrderInput['lines'][number]>, object, object]>([
  [
    'a percentage',
    { discount: { type: 'pct', value: 12.5 } },
    { discount_type: 'percentage', discount_pct: 0.125 },
    OFF,
  ],
  ['more than all', { discount: { type: 'pct', value: 150 } }, { discount_type: 'percentage', discount_pct: 1 }, OFF],
  ['an amount', { discount: { type: 'amt', value: 20 } }, { discount_type: 'fixed_amount', discount_value: 20 }, OFF],
  ['no discount', { discount: { type: 'amt', value: 0 }, discountAmount: 0 }, {}, {}],
])('a line with %s travels as the backend reads it', (_, change, inDraft, completed) => {
  const lines = [{ ...LINE, ...change, productBatchId: 'lot', priceLevelId: 'level' }];
  const item = { product_id: 'soap', quantity: 1, sell_uom: 'base', unit_price: 20.5 };
  const sent = { ...item, product_batch_id: 'lot', price_level_id: 'level' };
  const head = { customer_id: 'ana', order_date: '2026-03-02' };
  expect(draftOrderBody({ ...ORDER, lines })).toEqual({ ...head, items: [{ ...sent, ...inDraft }] });
  expect(completeOrderBody({ ...ORDER, lines, notes: ' Gate 2 ' })).toEqual({
    ...head,
    notes: 'Gate 2',
    vat_inclusive: true,
    items: [{ ...sent, ...completed }],
  });
});

test('whatever a reply lacks, an order can be read', () => {
  expect(mapOrder({ data: { id: 7, invoice: null, settlement: { id: 7, payments: [{}] } } })).toMatchObject({
    id: '7',
    no: 'Order',
    status: 'pending',
    customer: null,
    items: [],
    invoice: { status: 'draft', payments: [{ method: 'Payment' }] },
  });
  expect(mapReturns({ data: [{}], summary: { total_returned_value: '12.50' } })).toMatchObject({
    count: 1,
    value: 12.5,
  });
});

test.each([
  ['net_30', 'Due in 30 days'],
  ['cod', 'Cash on delivery'],
  ['end_of_month', 'end of month'],
  ['', null],
])('the terms "%s" read %s', (terms, label) => expect(termsLabel(terms)).toBe(label));

test.each([
  ['an order', mapOrder],
  ['an invoice', mapInvoiceDetail],
  ['a delivery', (wire: unknown) => mapReceiptDetail(record(wire))],
])('who made %s is known, also from a server that puts an id beside the person', (_, read) => {
  expect(read({ id: 1, created_by: 7, createdBy: { first_name: 'Ana' } })).toMatchObject({ createdBy: 'Ana' });
});
