import { beforeEach, expect, test } from 'vitest';

import { mapOrder, type OrderCreditCheck, type OrderDetail } from '@/client/orders/orders';
import { setActiveMode } from '@/rules/activeMode';

import { creditMeter, orderGates, orderTotals, orderTrack, priceLevelFact } from './orderRules';

beforeEach(() => {
  setActiveMode('offline');
  return () => setActiveMode(null);
});

const CUSTOMER = { id: 'ana', company_name: 'Ana', preferred_price_level: { name: 'Wholesale' } };
const DRAFT = { id: 'o', order_no: 'SO-1', status: 'pending', order_date: '2026-03-02', customer: CUSTOMER };
const owing = (amount_due: number, more: object = {}) => ({
  ...DRAFT,
  status: 'confirmed',
  return_status: 'none',
  settlement: { id: 'o', status: amount_due > 0 ? 'sent' : 'paid', amount_due, amount_paid: 0, ...more },
});
const VOID = { ...owing(0, { status: 'void', void_reason: 'Twice' }), status: 'cancelled' };

const CHECK: OrderCreditCheck = {
  applicable: true,
  allowed: true,
  limit: 1000,
  outstanding: 200,
  orderTotal: 300,
  overBy: 0,
};
const OVER = { ...CHECK, allowed: false, overBy: 1500 };
const HELD = { ...CHECK, allowed: false, applicable: false, limit: 0 };

/** The permitted actions, without those that somebody with all rights has on every order. */
function allowed(order: OrderDetail, check?: OrderCreditCheck, without?: string) {
  const { primary, primaryLabel: _, primaryBlocked, ...flags } = orderGates(order, (name) => name !== without, check);
  const open = Object.entries(flags).flatMap(([name, on]) => (on && !EVER.has(name) ? name : []));
  return [primary, primaryBlocked, ...open];
}
const EVER = new Set(['canReviewReturns', 'canViewCustomer']);

test.each<[string, object, OrderCreditCheck | undefined, string, (string | null)[]]>([
  ['a draft', DRAFT, undefined, '', ['confirm', null, 'canCancel', 'canDelete']],
  ['a draft in its limit', DRAFT, CHECK, 'orders.delete', ['confirm', null, 'canCancel']],
  ['a draft over the limit', DRAFT, OVER, '', ['confirm', 'Over credit by ₱1,500.00', 'canCancel', 'canDelete']],
  ['a draft on hold', DRAFT, HELD, '', ['confirm', 'Customer is on credit hold', 'canCancel', 'canDelete']],
  ['a draft of others', DRAFT, undefined, 'orders.update', [null, null, 'canDelete']],
  ['an open order', owing(100), undefined, '', ['collect', null, 'canPrint', 'canReturn', 'canVoid']],
  [
    'one that others collect for',
    owing(100),
    undefined,
    'payments.create',
    [null, null, 'canPrint', 'canReturn', 'canVoid'],
  ],
  [
    'one without a customer',
    { ...owing(100), customer: null },
    undefined,
    'orders.cancel',
    [null, null, 'canPrint', 'canReturn'],
  ],
  ['a half paid one', owing(50, { amount_paid: 50 }), undefined, '', ['collect', null, 'canPrint', 'canReturn']],
  [
    'a partly returned one',
    { ...owing(50), return_status: 'partially_returned' },
    undefined,
    '',
    ['collect', null, 'canPrint', 'canReturn'],
  ],
  ['a returned one', { ...owing(0), return_status: 'fully_returned' }, undefined, '', [null, null, 'canPrint']],
  ['one in work', { ...owing(0), status: 'processing' }, undefined, '', [null, null, 'canPrint', 'canVoid']],
  ['a void one', VOID, undefined, '', [null, null]],
])('%s allows what its status and the permissions do', (_, wire, check, without, expected) => {
  expect(allowed(mapOrder(wire), check, without)).toEqual(expected);
});

test.each<[object, string[]]>([
  [DRAFT, ['Draft ·: 03/02/2026', 'Confirmed: Deducts stock, charges the customer', 'Paid: —']],
  [owing(250), ['Draft ✓: 03/02/2026', 'Confirmed ✓: Stock deducted, charged to account', 'Paid ·: ₱250.00 due']],
  [
    { ...owing(0), status: 'shipped' },
    ['Draft ✓: Done', 'Confirmed ✓: Done', 'Processing ✓: Done', 'Shipped ✓: Done', 'Delivered: —'],
  ],
  [VOID, []],
])('the track of %j', (wire, steps) => {
  const shown = orderTrack(mapOrder(wire)).map(
    ({ label, meta, done, current }) => `${label}${done ? ' ✓' : current ? ' ·' : ''}: ${meta}`,
  );
  expect(shown).toEqual(steps);
});

test('a discount on the whole order counts once', () => {
  const items = [
    { quantity: 2, unit_price: 500, discount_amount: 145, line_total: 855 },
    { quantity: 1, unit_price: 300, discount_amount: 30, line_total: 270 },
  ];
  const order = mapOrder({ ...owing(1125), items, subtotal: 1250, discount_amount: 125, total: 1125 });
  expect(orderTotals(order)).toEqual([
    { l: 'Subtotal', v: 1300 },
    { l: 'Line discounts', v: -50 },
    { l: 'Order discount', v: -125 },
  ]);
  expect(priceLevelFact(order)).toEqual({ v: 'Wholesale', sub: '2 lines discounted' });
});

test.each([
  [CHECK, { used: 0.2, thisOrder: 0.3, after: 500 }],
  [
    { ...CHECK, outstanding: 900 },
    { used: 0.9, thisOrder: 1 - 0.9, after: -200 },
  ],
  [
    { ...CHECK, limit: 0, outstanding: 500 },
    { used: 1, thisOrder: 0, after: -800 },
  ],
])('%j fills the meter', (check, meter) => expect(creditMeter(check)).toEqual(meter));

const CONFIRMED = { ...DRAFT, status: 'confirmed', return_status: 'none' };
const invoiced = (invoice: object) => ({
  ...CONFIRMED,
  invoice: { id: 'i', invoice_no: 'INV-1', status: 'sent', amount_due: 100, amount_paid: 0, ...invoice },
});

test.each<[string, object, (string | null)[], string]>([
  ['not invoiced', CONFIRMED, ['Generate invoice', 'canReturn'], 'Invoiced ·: —'],
  ['invoiced', invoiced({}), ['Collect payment', 'canPrint', 'canReturn', 'canVoid'], 'Invoiced ✓: INV-1'],
  ['half paid', invoiced({ amount_paid: 50 }), ['Collect payment', 'canPrint', 'canReturn'], 'Invoiced ✓: INV-1'],
  ['asked to be void', invoiced({ void_status: 'pending' }), ['Collect payment', 'canPrint'], 'Invoiced ✓: INV-1'],
  ['invoiced in vain', invoiced({ status: 'void', amount_due: 0 }), ['Generate new invoice'], 'Invoiced ·: —'],
])('with a server, an order that is %s', (_, wire, expected, step) => {
  setActiveMode('online');
  const order = mapOrder(wire);
  const [, , ...open] = allowed(order, undefined, 'orders.cancel');
  expect([orderGates(order, () => true).primaryLabel, ...open]).toEqual(expected);
  const [, , track] = orderTrack(order);
  expect(`${track?.label}${track?.done ? ' ✓' : track?.current ? ' ·' : ''}: ${track?.meta}`).toBe(step);
});
