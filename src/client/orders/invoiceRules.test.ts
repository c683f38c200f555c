import { afterEach, expect, test } from 'vitest';

import { setActiveMode } from '@/rules/activeMode';

import { dueText, invoiceGates, isOverdue } from './invoiceRules';
import { mapInvoiceDetail } from './invoices';

afterEach(() => setActiveMode(null));

const TODAY = '2026-03-02';

test.each([
  ['void', '2026-02-01', 'Voided', false],
  ['paid', '2026-02-01', 'Paid', false],
  ['draft', '2026-02-01', 'Not sent', false],
  ['sent', null, 'No due date', false],
  ['sent', '2026-03-02', 'Due today', false],
  ['sent', '2026-03-03', 'Due in 1 day', false],
  ['partial', '2026-04-01', 'Due in 30 days', false],
  ['sent', '2026-03-01', '1 day overdue', true],
  ['overdue', '2026-02-20', '10 days overdue', true],
  // Instants of the shop's own 2 and 1 March.
  ['sent', '2026-03-01T16:00:00.000Z', 'Due today', false],
  ['sent', '2026-03-01T15:59:59.000Z', '1 day overdue', true],
])('an invoice that is %s and due at %s reads "%s"', (status, dueDate, text, overdue) => {
  const invoice = { status, dueDate, amountDue: 10 };
  expect([dueText(invoice, TODAY), isOverdue(invoice, TODAY)]).toEqual([text, overdue]);
});

test('a late invoice that owes nothing is not overdue', () => {
  expect(isOverdue({ status: 'sent', dueDate: '2026-02-01', amountDue: 0 }, TODAY)).toBe(false);
});

const OPEN = {
  id: 'i',
  order_id: 'o',
  customer_id: 'c',
  status: 'sent',
  total: 100,
  amount_due: 100,
};
const EVERYTHING = ['collect', 'canReturn', 'canVoid', 'canViewOrder', 'canViewCustomer', 'canReviewReturns'];
const VIEWS = ['canViewOrder', 'canViewCustomer', 'canReviewReturns'];

test.each([
  ['open', {}, false, EVERYTHING],
  ['partly paid', { status: 'partial', amount_paid: 1 }, false, ['collect', 'canReturn', ...VIEWS]],
  ['paid', { status: 'paid', amount_paid: 100, amount_due: 0 }, false, ['canReturn', ...VIEWS]],
  ['void', { status: 'void', amount_due: 0 }, false, VIEWS],
  ['a draft', { status: 'draft' }, false, VIEWS],
  ['asked to be void', { void_status: 'pending' }, false, ['collect', ...VIEWS]],
  ['refused to be void', { void_status: 'rejected' }, false, EVERYTHING],
  ['partly returned', {}, true, ['collect', 'canReturn', ...VIEWS]],
  ['without an order', { order_id: null }, false, ['collect', 'canVoid', 'canViewCustomer', 'canReviewReturns']],
  ['of nobody', { customer_id: null }, false, ['canReturn', 'canVoid', 'canViewOrder', 'canReviewReturns']],
])('what can be done with an invoice that is %s', (_, changes, hasReturn, expected) => {
  const gates = invoiceGates(mapInvoiceDetail({ ...OPEN, ...changes }), () => true, hasReturn);
  expect(Object.entries(gates).flatMap(([name, open]) => (open ? [name] : []))).toEqual(expected);
});

test.each([
  ['online', 'invoices.void'],
  ['offline', 'orders.cancel'],
] as const)('%s, who may void has "%s"', (mode, permission) => {
  setActiveMode(mode);
  const invoice = mapInvoiceDetail(OPEN);
  expect(invoiceGates(invoice, (asked) => asked === permission, false)).toMatchObject({
    canVoid: true,
    collect: false,
  });
  expect(invoiceGates(invoice, (asked) => asked !== permission, false)).toMatchObject({
    canVoid: false,
    collect: true,
  });
});
