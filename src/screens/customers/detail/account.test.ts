import { afterEach, beforeEach, expect, test } from 'vitest';

import type { StatementDocument } from '@/client/customers/credit';
import { setActiveMode } from '@/rules/activeMode';

import { settingsErrors } from './credit/settingsErrors';
import { issueErrors } from './creditNotes/issueErrors';
import { earnText } from './earnText';
import { reasonErrors } from './reasonErrors';
import { daysPastDue, salesPage, statusOptions } from './salesDocuments';

beforeEach(() => setActiveMode('offline'));
afterEach(() => setActiveMode(null));

const TODAY = '2026-03-10';

function order(no: string, change: Partial<StatementDocument> = {}): StatementDocument {
  return { id: no, no, issued: '2026-03-01', due: TODAY, total: 100, amountDue: 100, status: 'sent', ...change };
}

test.each([
  ['due today', {}, 0],
  ['due yesterday', { due: '2026-03-09' }, 1],
  ['due last month', { due: '2026-02-10' }, 28],
  ['without a day', { due: null }, 0],
  ['paid', { due: '2026-01-01', amountDue: 0 }, 0],
  // 07:30 in the shop is still the day before in UTC.
  ['due this morning', { due: '2026-03-09T23:30:00.000Z' }, 0],
  ['due yesterday morning', { due: '2026-03-08T23:30:00.000Z' }, 1],
])('an order %s is %o days late', (_, change, days) => {
  expect(daysPastDue(order('SO-1', change), TODAY)).toBe(days);
});

test('orders are found by number, status and day, twenty to a page', () => {
  const many = Array.from({ length: 39 }, (_, index) => order(`SO-1${index}`));
  const orders = [order('so-7', { status: 'paid', issued: '2026-03-04T23:00:00.000Z' }), ...many];
  const find = (filters: object, search = '', page = 1) => {
    const found = salesPage(orders, { status: '', from: '', to: '', ...filters }, search, page, TODAY);
    return [found.rows.length, found.total, found.lastPage];
  };
  expect(find({})).toEqual([20, 40, 2]);
  expect(find({ status: 'sent' }, '', 2)).toEqual([19, 39, 2]);
  expect(find({}, ' SO-7 ')).toEqual([1, 1, 1]);
  expect(find({ status: 'overdue' })).toEqual([0, 0, 1]);
  expect(find({ from: '2026-03-05', to: '2026-03-05' })).toEqual([1, 1, 1]);
  expect(find({ from: '2026-03-06' })).toEqual([0, 0, 1]);
  expect(statusOptions(orders).map(({ label }) => label)).toEqual(['Overdue', 'Paid', 'Unpaid']);
  expect(statusOptions(orders, 'partial').map(({ label }) => label)).toEqual(['Overdue', 'Paid', 'Partial', 'Unpaid']);
});

test.each([
  ['0', 'any', false],
  ['', 'any', false],
  ['1,500', 'any', true],
  ['1,50', 'any', false],
  ['-12.5', 'any', true],
  ['-12.5', 'whole', false],
  ['-5', 'whole', true],
  ['', undefined, true],
] as const)('an amount of "%s", of the kind %s: %s', (amount, kind, isFine) => {
  const errors = reasonErrors({ amount, reason: 'abc' }, { amount: kind, minReason: 3 });
  expect(Object.keys(errors)).toEqual(isFine ? [] : ['amount']);
});

test('a reason’s length is counted without the blanks around it', () => {
  expect(reasonErrors({ amount: '', reason: ' ab ' }, { minReason: 3 })).toHaveProperty('reason');
});

test.each([
  [{}, []],
  [{ creditLimit: '', interestRate: '', gracePeriodDays: '' }, []],
  [{ creditLimit: '1,000', interestRate: '100', gracePeriodDays: '365' }, []],
  [
    { creditLimit: '-1', interestRate: '-1', gracePeriodDays: '-1' },
    ['creditLimit', 'interestRate', 'gracePeriodDays'],
  ],
  [{ interestRate: '100.01', gracePeriodDays: '366' }, ['interestRate', 'gracePeriodDays']],
  [{ gracePeriodDays: '30.5', reason: 'no' }, ['gracePeriodDays', 'reason']],
])('credit settings %o', (change, wrong) => {
  const draft = { creditLimit: '500', paymentTerms: 'net_30', interestRate: '0', gracePeriodDays: '0', reason: 'why' };
  const errors = Object.entries(settingsErrors({ ...draft, ...change }));
  expect(errors.filter(([, text]) => text !== undefined).map(([field]) => field)).toEqual(wrong);
});

test.each([
  ['1,500', true],
  ['0.01', true],
  ['1,50', false],
  ['', false],
  ['0', false],
  ['-5', false],
])('a credit note of "%s": %s', (amount, isFine) => {
  expect(Object.keys(issueErrors({ amount, reason: 'other', notes: '' })).length === 0).toBe(isFine);
});

test.each([
  [0.002, 'Earns 1 pt per ₱500 spent'],
  [0.0005, 'Earns 1 pt per ₱2,000 spent'],
  [0.003, 'Earns 1 pt per ₱333.33 spent'],
  [1, 'Earns 1 pt per ₱1 spent'],
  [2, 'Earns 2 pt per ₱1 spent'],
])('a rate of %d reads "%s"', (rate, text) => {
  expect(earnText(rate)).toBe(text);
});
