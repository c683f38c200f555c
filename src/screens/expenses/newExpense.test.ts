import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { expenseBody } from '@/client/expenses/expenses';
import type { PaymentMethod } from '@/client/register/sales';

import { expenseErrors, expenseOf, newExpense, type ExpenseDraft } from './newExpense';

const methods: PaymentMethod[] = [
  { id: 'wallet', name: 'E-wallet', type: 'ewallet' },
  { id: 'notes', name: 'Cash', type: 'cash' },
];
const duringShift = { methods, shiftId: 'shift' };

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-01T23:30:00Z') });
});
afterEach(() => {
  vi.useRealTimers();
});

function draft(typed: Partial<ExpenseDraft>): ExpenseDraft {
  return { ...newExpense(), amount: '12.5', description: ' Ice ', ...typed };
}

test('an expense is sent as texts, without what is empty', () => {
  const typed = draft({ amount: '1,000.1', tax: '0.2', vendor: ' ', reference: ' OR 7 ', daysAgo: '2' });
  expect(expenseBody(expenseOf(typed, duringShift))).toEqual({
    description: 'Ice',
    amount: '1000.10',
    tax_amount: '0.20',
    total_amount: '1000.30',
    // It is the 2nd of March in the shop, whatever the device's own zone.
    expense_date: '2026-02-28',
    deducts_from_till: '1',
    payment_method_id: 'notes',
    reference_no: 'OR 7',
    pos_session_id: 'shift',
  });
});

test.each<[string, Partial<ExpenseDraft>, string | null, boolean]>([
  ['cash, as it begins', {}, 'shift', true],
  ['cash, switched off', { fromDrawer: false }, 'shift', false],
  ['an e-wallet', { methodId: 'wallet' }, 'shift', false],
  ['cash without a shift', {}, null, false],
])('%s: whether the drawer pays', (_, typed, shiftId, pays) => {
  const body = expenseBody(expenseOf(draft(typed), { methods, shiftId }));
  expect(body.deducts_from_till).toBe(pays ? '1' : '0');
  expect(body.pos_session_id).toBe(pays ? 'shift' : undefined);
});

test.each<[Partial<ExpenseDraft>, string[]]>([
  [{}, []],
  [{ amount: '0' }, ['amount']],
  [{ amount: '12.5.3', tax: 'x' }, ['amount', 'tax']],
  [{ description: ' ' }, ['description']],
  [{ methodId: 'switched off since' }, ['methodId']],
])('%j can be saved or not', (typed, wrong) => {
  expect(Object.keys(expenseErrors(draft(typed), duringShift))).toEqual(wrong);
});

test('nothing is saved before the shift and the payment methods are known', () => {
  const unknown = { methods: undefined, shiftId: undefined };
  expect(Object.keys(expenseErrors(draft({}), unknown))).toEqual(['methodId', 'fromDrawer']);
});
