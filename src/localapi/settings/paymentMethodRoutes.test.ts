import { afterEach, beforeEach, expect, test } from 'vitest';

import { openShop, type Shop } from '@/testing/shop';

const CASH = { id: 'pm_cash', name: 'Cash', type: 'cash', sort_order: 0, is_active: true, is_system: true };
const GCASH = { id: 'pm_gcash', name: 'GCash', type: 'ewallet', sort_order: 1, is_active: true, is_system: false };

let shop: Shop;

beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

async function list(params = {}) {
  return (await shop.api.get<{ data: unknown[] }>('/payment-methods', { params })).data;
}

test('everyone can read the methods, in order and page by page', async () => {
  await shop.api.post('/payment-methods', { name: 'Bank', sort_order: '1', is_active: 0 });
  const bank = { ...GCASH, id: expect.any(String), name: 'Bank', type: 'other', is_active: false };
  shop.as(null);
  expect(await list()).toMatchObject({ data: [CASH, bank, GCASH], total: 3, per_page: 100 });
  expect((await list({ is_active: 0 })).data).toHaveLength(3);
  expect(await list({ is_active: 1, per_page: 1, page: 2 })).toMatchObject({ data: [GCASH], total: 2, last_page: 2 });
});

test('methods are created and changed; Cash, which fills the drawer, keeps its type', async () => {
  const created = await shop.api.post<{ id: string }>('/payment-methods', {
    name: ' Maya ',
    type: 'ewallet',
    sort_order: 2,
  });
  expect(created).toMatchObject({
    status: 201,
    data: { name: 'Maya', type: 'ewallet', sort_order: 2, is_active: true },
  });
  const change = { name: 'Pera', type: 'other', sort_order: 'last', is_active: false };
  const pera = { ...CASH, name: 'Pera', is_active: false };
  expect((await shop.api.put<unknown>('/payment-methods/pm_cash', change)).data).toEqual(pera);
  await shop.api.put(`/payment-methods/${created.data.id}`, { name: 'Maya', type: 'card', sort_order: 2 });
  expect((await list()).data).toEqual([pera, GCASH, { ...created.data, type: 'card' }]);
});

test.each([
  ['post', '', { type: 'coins' }, 422, { errors: { name: ['The name field is required.'] } }],
  ['post', '', { name: 'cash', type: 'coins' }, 422, { errors: { type: ['The selected type is invalid.'] } }],
  ['post', '', { name: 'cash' }, 422, { errors: { name: ['The name has already been taken.'] } }],
  ['put', '/none', { name: 'cash' }, 422, { errors: { name: ['The name has already been taken.'] } }],
  ['put', '/none', { name: 'Maya' }, 404, { message: 'Payment method not found.' }],
  ['delete', '/none', {}, 404, { message: 'Payment method not found.' }],
  ['delete', '/pm_cash', {}, 422, { message: 'System payment methods cannot be deleted. Deactivate it instead.' }],
])('%s %s with %j is refused', async (method, path, data, status, reply) => {
  const url = `/payment-methods${path}`;
  await expect(shop.api.request({ method, url, data })).rejects.toMatchObject({ response: { status, data: reply } });
  expect((await list()).data).toEqual([CASH, GCASH]);
});

test('when two methods are saved under the same name at once, the second is refused', async () => {
  const saves = ['Maya', 'MAYA'].map((name) => shop.api.post('/payment-methods', { name }));
  expect((await Promise.allSettled(saves)).map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
});

test('a deleted method stays in the list, switched off', async () => {
  const { data } = await shop.api.delete<unknown>('/payment-methods/pm_gcash');
  expect(data).toEqual({ message: 'Payment method deactivated.' });
  expect((await list()).data).toEqual([CASH, { ...GCASH, is_active: false }]);
});
