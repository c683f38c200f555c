import { afterEach, beforeEach, expect, test } from 'vitest';

import { DAY } from '@/rules/businessTime';
import { addCustomer } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { agingForCustomer, agingSql } from './aging';
import { postEntryTx } from './arLedger';

const NOW = '2024-06-30T04:00:00.000Z';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: NOW });
  await addCustomer(shop.db, 'ana');
});
afterEach(() => shop.close());

type Entry = Parameters<typeof postEntryTx>[1];
const post = (entry: Omit<Entry, 'customerId' | 'entryType'> & Partial<Entry>, customerId = 'ana') =>
  shop.db.transaction((tx) => postEntryTx(tx, { entryType: 'charge', ...entry, customerId }));

test('credits cover the oldest debits, whatever they were for', async () => {
  await addCustomer(shop.db, 'ben');
  await addCustomer(shop.db, 'cora');
  await post({ debit: 100_000, transactionDate: '2024-04-01T04:00:00.000Z', dueDate: '2024-05-01T04:00:00.000Z' });
  await post({ debit: 50_000, transactionDate: '2024-05-21T04:00:00.000Z', dueDate: '2024-06-20T04:00:00.000Z' });
  await post({ debit: 30_000, transactionDate: '2024-06-05T04:00:00.000Z', dueDate: '2024-07-05T04:00:00.000Z' });
  await post({ credit: 120_000 });
  await post({ debit: 700 }, 'ben');
  await post({ debit: 500 }, 'cora');
  await post({ credit: 600 }, 'cora');

  const ana = { current: 30_000, d1_30: 30_000, d31_60: 0, d61_90: 0, over_90: 0, total: 60_000 };
  expect(await agingForCustomer(shop.db, 'ana')).toEqual(ana);
  expect(await agingForCustomer(shop.db, 'cora')).toMatchObject({ current: 0, total: 0 });
  expect(await shop.db.all(`SELECT * FROM ${agingSql('?1')} ORDER BY customer_id`, [NOW])).toEqual([
    { customer_id: 'ana', ...ana },
    { customer_id: 'ben', current: 700, d1_30: 0, d31_60: 0, d61_90: 0, over_90: 0, total: 700 },
  ]);
});

const ofOrder = (transactionDate: string, referenceType: string) => ({
  transactionDate,
  referenceType,
  referenceId: 'SO-1',
});

test.each(['order_legacy', 'invoice_void'])(
  'an invoice that was voided (%s) makes no other debt younger',
  async (as) => {
    await post({ debit: 5000, transactionDate: '2024-01-01T04:00:00.000Z' });
    await post({ debit: 700, ...ofOrder('2024-06-01T04:00:00.000Z', 'order_legacy') });
    await post({ credit: 700, entryType: 'reversal', ...ofOrder('2024-06-02T04:00:00.000Z', as) });
    await post({ debit: 600, ...ofOrder(NOW, 'order') });
    expect(await agingForCustomer(shop.db, 'ana')).toMatchObject({
      current: 600,
      d1_30: 0,
      over_90: 5000,
      total: 5600,
    });
  },
);

test.each([
  [-5, 'current'],
  [1 - 1 / 1440, 'current'],
  [1, 'd1_30'],
  [30, 'd1_30'],
  [31, 'd31_60'],
  [60, 'd31_60'],
  [61, 'd61_90'],
  [90, 'd61_90'],
  [91, 'over_90'],
])('%d days past due is in %s', async (days, bucket) => {
  const due = new Date(Date.parse(NOW) - days * DAY).toISOString();
  await post({ debit: 100, transactionDate: '2024-01-01T00:00:00.000Z', dueDate: due });
  expect(await agingForCustomer(shop.db, 'ana')).toMatchObject({ [bucket]: 100, total: 100 });
});
