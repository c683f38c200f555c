import { afterEach, beforeEach, expect, test } from 'vitest';

import { bankDetailsBody, missingBankFields } from '@/client/customers/bankDetails';
import type { CreditNote } from '@/client/customers/creditNotes';
import { allocateBody, applyBody, type PayableDoc } from '@/client/customers/payments';
import type { PaymentMethod } from '@/client/register/sales';
import { setActiveMode } from '@/rules/activeMode';

import { collectMath, r2, sortOldestDueFirst, type CollectInput } from './collectMath';
import {
  newCollection,
  paymentOf,
  readCollection,
  toggleApplyAll,
  toggleCredit,
  toggleDocument,
  typeCredit,
  type CollectDraft,
} from './collection';

beforeEach(() => setActiveMode('offline'));
afterEach(() => setActiveMode(null));

const NOTHING: CollectInput = {
  applyAll: false,
  outstanding: 0,
  checkedDue: [],
  creditTotal: 0,
  singleDue: 0,
  tendered: 0,
  hasMethod: true,
  hasDate: true,
};

test.each<[string, Partial<CollectInput>, Partial<ReturnType<typeof collectMath>>]>([
  [
    'two documents, with change',
    { checkedDue: [1000, 500], tendered: 2000 },
    { checkedTotal: 1500, cap: 1500, applied: 1500, change: 500, remaining: 0, canSave: true },
  ],
  [
    'a document with a note',
    { checkedDue: [1000], singleDue: 1000, creditTotal: 300, tendered: 700 },
    { cap: 700, applied: 700, change: 0, remaining: 0, fullyCovered: false },
  ],
  ['the balance', { applyAll: true, outstanding: 2500, tendered: 3000 }, { applied: 2500, change: 500, canSave: true }],
  [
    'more than no balance',
    { applyAll: true, tendered: 3000 },
    { hasCap: false, applied: 3000, change: 0, canSave: true },
  ],
  ['sums that floats miss', { checkedDue: [100.1, 200.2], tendered: 300.3 }, { applied: 300.3, change: 0 }],
  [
    'a note that lacks 0.004',
    { checkedDue: [500], singleDue: 500, creditTotal: 499.996 },
    { fullyCovered: true, canSave: true },
  ],
  ['a note that lacks 0.006', { checkedDue: [500], singleDue: 500, creditTotal: 499.994 }, { fullyCovered: false }],
  [
    'notes above the due',
    { checkedDue: [500], singleDue: 500, creditTotal: 600, tendered: 50 },
    { applied: 0, change: 50 },
  ],
  ['notes alone', { checkedDue: [500], singleDue: 500, creditTotal: 5, hasMethod: false }, { canSave: true }],
  ['nothing for a document', { checkedDue: [500] }, { canSave: false, remaining: 500 }],
  ['money for nothing', { tendered: 500 }, { canSave: false }],
  ['no method', { checkedDue: [500], tendered: 5, hasMethod: false }, { canSave: false }],
  ['no date', { checkedDue: [500], tendered: 5, hasDate: false }, { canSave: false }],
])('%s', (_, input, result) => {
  expect(collectMath({ ...NOTHING, ...input })).toMatchObject(result);
});

const doc = (id: string, amountDue: number, dueDate: string | null = null, issueDate: string | null = null) =>
  ({ id, invoiceNo: id, amountDue, dueDate, issueDate }) satisfies PayableDoc;
const note = (id: string, remaining: number) => ({ id, remaining }) as CreditNote;

test('the document that was due first is paid first', () => {
  const documents = [
    doc('undated', 1),
    doc('older', 1, null, '2026-01-01'),
    doc('later', 1, '2026-03-02'),
    doc('second', 1, '2026-03-01', '2026-02-02'),
    doc('first', 1, '2026-03-01', '2026-02-01'),
  ];
  expect(sortOldestDueFirst(documents).map(({ id }) => id)).toEqual(['first', 'second', 'later', 'undated', 'older']);
});

test.each([
  [1500, '1500'],
  [1500.5, '1500.5'],
  [1234.567, '1234.57'],
  [0.004, '0'],
])('%d is written %s', (amount, text) => expect(r2(amount)).toBe(text));

const METHODS: PaymentMethod[] = [
  { id: 'card', name: 'Card', type: 'card' },
  { id: 'cash', name: 'Cash', type: 'cash' },
  { id: 'bank', name: 'Bank', type: 'bank' },
  { id: 'check', name: 'Check', type: 'check' },
];
const [A, B] = [doc('a', 500), doc('b', 100.1)];
const facts = { outstanding: undefined, documents: [A, B], methods: METHODS };
const START = newCollection(null, '2026-03-02');
const signed = { signature: 'M1 1' };

/** The body of the request, or null while the draft can't be sent. */
function sent(change: Partial<CollectDraft>, start = START) {
  const draft = { ...start, ...change };
  const reading = readCollection(draft, facts);
  if (!reading.canSubmit) return null;
  const payment = paymentOf(draft, reading, 'ana');
  return 'credits' in payment ? applyBody(payment) : allocateBody(payment);
}

const CASH = { amount: 500, payment_date: '2026-03-02', payment_method_id: 'cash', signature: 'M1 1' };
test.each<[string, Partial<CollectDraft>, object | null]>([
  [
    'one document, with change',
    { ...signed, checked: ['a'], amount: '1,000', reference: 'R' },
    { ...CASH, cash_tendered: 1000 },
  ],
  [
    'two documents, oldest first',
    { ...signed, checked: ['b', 'a'], amount: '600.10' },
    { ...CASH, amount: 600.1, order_ids: ['a', 'b'] },
  ],
  ['the whole balance', { ...signed, applyAll: true, amount: '500', notes: ' x ' }, { ...CASH, notes: 'x' }],
  [
    'a transfer that is more than enough',
    { ...signed, checked: ['a'], amount: '600', methodId: 'bank', reference: ' R-1 ', bank: 'BPI', checkNo: '7' },
    { ...CASH, payment_method_id: 'bank', reference_no: 'R-1', bank_details: { bank_name: 'BPI', check_amount: 600 } },
  ],
  [
    'a check',
    { ...signed, checked: ['a'], amount: '500', methodId: 'check', reference: 'R', checkNo: ' 7 ' },
    { ...CASH, payment_method_id: 'check', bank_details: { check_number: '7', check_amount: 500 } },
  ],
  [
    'credit notes alone',
    { checked: ['a'], amount: '', credits: { n1: '12.50', n2: '' } },
    { amount: 0, payment_date: '2026-03-02', credit_applications: [{ credit_note_id: 'n1', amount: 12.5 }] },
  ],
  ['money without a signature', { checked: ['a'], amount: '500' }, null],
  ['a card without a reference', { ...signed, checked: ['a'], amount: '500', methodId: 'card' }, null],
  ['a method that was switched off', { ...signed, checked: ['a'], amount: '500', methodId: 'gone' }, null],
  ['an amount that is none', { ...signed, checked: ['a'], amount: '5,00' }, null],
  ['less than nothing', { ...signed, checked: ['a'], amount: '-5', credits: { n1: '5' } }, null],
  ['a day that is none', { ...signed, checked: ['a'], amount: '500', date: '03/02' }, null],
  [
    'a check’s day that is none',
    { ...signed, checked: ['a'], amount: '500', methodId: 'check', checkDate: '02/30/2026' },
    null,
  ],
  [
    'a check’s day that no longer matters',
    { ...signed, checked: ['a'], amount: '500', methodId: 'cash', checkDate: '02/30/2026' },
    CASH,
  ],
  ['a note’s amount that is none', { ...signed, checked: ['a'], amount: '5', credits: { n1: '1.2.3' } }, null],
])('%s', (_, change, body) => expect(sent(change)).toEqual(body));

test('online a payment goes to invoices and carries no signature', () => {
  setActiveMode('online');
  const { signature: _, ...cash } = CASH;
  expect(sent({ checked: ['a', 'b'], amount: '500' })).toEqual({ ...cash, invoice_ids: ['a', 'b'] });
});

test('credit notes use no more than their value and what the document owes, and the amount follows', () => {
  const steps: Partial<CollectDraft>[] = [];
  const draft = () => Object.assign({}, newCollection(A, '2026-03-02'), ...steps) as CollectDraft;
  const after = (change: Partial<CollectDraft>) => {
    steps.push(change);
    return [draft().credits, readCollection(draft(), facts).amount];
  };
  const [small, big] = [note('small', 300), note('big', 900)];
  expect(readCollection(draft(), facts)).toMatchObject({ checked: [A], amount: '500' });
  expect(after(toggleCredit(draft(), small, 500))).toEqual([{ small: '300.00' }, '200']);
  expect(after(toggleCredit(draft(), big, 500))).toEqual([{ small: '300.00', big: '200.00' }, '']);
  expect(after(typeCredit(draft(), big, '12.', 500))).toEqual([{ small: '300.00', big: '12.' }, '188']);
  expect(after(typeCredit(draft(), big, '12.50', 500))).toEqual([{ small: '300.00', big: '12.50' }, '187.5']);
  expect(after(typeCredit(draft(), big, '1250', 500))).toEqual([{ small: '300.00', big: '200' }, '']);
  expect(after(typeCredit(draft(), small, '1,2', 500))).toEqual([{ small: '1,2', big: '200' }, '300']);
  expect(after(toggleCredit(draft(), small, 500))).toEqual([{ big: '200' }, '300']);
});

test('the amount follows what is due on the ticked documents, and starts again for the whole balance', () => {
  const both = { ...START, ...toggleDocument({ ...START, checked: ['a'], amount: '7', credits: { n1: '5' } }, 'b') };
  expect(both).toMatchObject({ checked: ['a', 'b'], credits: {} });
  expect(readCollection(both, facts)).toMatchObject({ amount: '600.1', change: 0 });
  expect(readCollection({ ...both, ...toggleDocument(both, 'a') }, facts).amount).toBe('100.1');
  // A colleague has collected meanwhile. What somebody has typed is what the customer gave.
  const now = { ...facts, documents: [A, doc('b', 40)] };
  expect(readCollection(both, now)).toMatchObject({ amount: '540', change: 0 });
  expect(readCollection({ ...both, amount: '700' }, now)).toMatchObject({ amount: '700', change: 160 });
  const all = { ...both, ...toggleApplyAll(both) };
  expect(all).toMatchObject({ applyAll: true, checked: [], amount: '' });
  expect(readCollection(all, facts)).toMatchObject({ outstanding: 600.1, remaining: 600.1 });
  expect(toggleApplyAll(all)).toEqual({ applyAll: false });
});

test('blank bank details are left out, and the register requires all of them', () => {
  const blank = { bank: ' ', accName: '', accNo: '', checkNo: '', checkDate: '' };
  expect([bankDetailsBody(blank, true, 0), bankDetailsBody(blank, true, 500)]).toEqual([null, { check_amount: 500 }]);
  expect(missingBankFields({ ...blank, accNo: '1' }, true)).toEqual([
    'Bank name',
    'Account name',
    'Check no.',
    'Check date',
  ]);
  expect(missingBankFields(blank, false)).toEqual(['Bank name', 'Account name', 'Account no.']);
});
