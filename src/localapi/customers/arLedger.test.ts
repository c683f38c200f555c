import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { openShop, type Shop } from '@/testing/shop';

import { dueDateFor, postCharge, postChargeTx, postEntryTx, postPayment } from './arLedger';

const AT = '2026-03-02T01:00:00.000Z';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: AT });
  await insertRow(shop.db, 'customers', { id: 'ana', name: 'Ana', created_at: AT, updated_at: AT });
});
afterEach(() => shop.close());

test.each([
  ['net_30', '2026-04-01T01:00:00.000Z'],
  ['net_0', AT],
  ['cod', AT],
  ['my net_30', AT],
])('terms of %s are due at %s', (terms, due) => {
  expect(dueDateFor(terms, AT)).toBe(due);
});

test('each balance continues the last one, and a failed document leaves neither an entry nor a gap in the numbers', async () => {
  const sale = { customerId: 'ana', amount: 10_000, paymentTerms: 'net_7', referenceType: 'pos_transaction' };
  await shop.db.transaction((tx) => postChargeTx(tx, sale));
  const failed = shop.db.transaction(async (tx) => {
    await postEntryTx(tx, { customerId: 'ana', entryType: 'payment', credit: 900 });
    throw new Error('No stock');
  });
  await expect(failed).rejects.toThrow('No stock');
  await shop.db.transaction((tx) => postEntryTx(tx, { customerId: 'ana', entryType: 'payment', credit: 12_500 }));

  expect(
    await shop.db.all('SELECT entry_no, entry_type, debit, credit, running_balance, due_date FROM customer_ar_ledger'),
  ).toEqual([
    {
      entry_no: 'ARL-000001',
      entry_type: 'charge',
      debit: 10_000,
      credit: 0,
      running_balance: 10_000,
      due_date: '2026-03-09T01:00:00.000Z',
    },
    { entry_no: 'ARL-000002', entry_type: 'payment', debit: 0, credit: 12_500, running_balance: -2500, due_date: null },
  ]);
  expect(await shop.db.all('SELECT current_balance FROM customers')).toEqual([{ current_balance: -2500 }]);
});

test('a charge and a payment that stand alone give the new balance', async () => {
  const sale = { customerId: 'ana', referenceType: 'order', referenceId: 'o1', note: 'SO-1' };
  expect(await postCharge(shop.db, { ...sale, amount: 10_000, paymentTerms: 'net_30' })).toBe(10_000);
  expect(await postPayment(shop.db, { ...sale, amount: 2500 })).toBe(7500);
  expect(await shop.db.all('SELECT entry_type, credit, note, due_date FROM customer_ar_ledger')).toEqual([
    { entry_type: 'charge', credit: 0, note: 'SO-1', due_date: '2026-04-01T01:00:00.000Z' },
    { entry_type: 'payment', credit: 2500, note: 'SO-1', due_date: null },
  ]);
});
