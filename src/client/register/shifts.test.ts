import { expect, test } from 'vitest';

import { openShop } from '@/testing/shop';

import { closeSession, fetchMyActiveSession, mapSessionRow, openSession, sessionDuration } from './shifts';

test('a shift is found by whoever opened it until it is closed', async () => {
  const shop = await openShop();
  const [owner] = await shop.db.all<{ id: string }>('SELECT id FROM users');
  const mine = () => fetchMyActiveSession(owner?.id ?? '');
  expect(await mine()).toBeNull();
  const { id } = await openSession('local-terminal', 500);
  expect(await mine()).toMatchObject({ id, status: 'open', opening_cash: 500 });
  const closed = await closeSession({ sessionId: id, closingCash: 500, notes: '' });
  expect(mapSessionRow(closed.data)).toMatchObject({ status: 'closed', cashier: 'Owner', variance: 0 });
  expect(await mine()).toBeNull();
  await shop.close();
});

test.each([
  [
    { cash_variance: '', expected_cash: '0' },
    { variance: null, expectedCash: 0, closingCash: null },
  ],
  [{ cashier: { first_name: 'Ana', last_name: '' } }, { cashier: 'Ana', status: 'open', terminal: null }],
])('a shift sent as %j', (reply, row) => {
  expect(mapSessionRow(reply)).toMatchObject(row);
});

test.each([
  [125, '2h 5m'],
  [60, '1h 0m'],
  [59.9, '59m'],
  [-5, '0m'],
])('%d minutes read %s', (minutes, label) => {
  const row = mapSessionRow({ opened_at: new Date(0).toISOString() });
  expect(sessionDuration(row, minutes * 60_000)).toBe(label);
});
