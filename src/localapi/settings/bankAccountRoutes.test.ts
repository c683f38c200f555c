import { afterEach, beforeEach, expect, test } from 'vitest';

import { openShop, type Shop } from '@/testing/shop';

let shop: Shop;

beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

const list = async () => (await shop.api.get<unknown>('/bank-accounts')).data;

test('accounts are created, changed, listed in order and deleted', async () => {
  const savings = {
    bank_name: ' union ',
    account_name: 'Nena',
    account_number_masked: ' 1234 ',
    notes: 'Rent',
    branch_id: 'b',
  };
  const created = await shop.api.post<{ id: string }>('/bank-accounts', savings);
  const account = {
    id: created.data.id,
    branch_id: null,
    bank_name: 'union',
    account_name: 'Nena',
    account_number_masked: '1234',
    is_active: true,
    sort_order: 0,
    notes: 'Rent',
  };
  expect(created).toMatchObject({ status: 201, data: account });
  await shop.api.post('/bank-accounts', { bank_name: 'Zeta', account_name: 'Nena' });
  await shop.api.post('/bank-accounts', { bank_name: 'Alpha', account_name: 'Nena', sort_order: 1 });
  expect(await list()).toMatchObject([account, { bank_name: 'Zeta' }, { bank_name: 'Alpha' }]);

  const change = {
    bank_name: 'Union',
    account_name: 'Shop',
    account_number_masked: '  ',
    sort_order: 2,
    is_active: '0',
  };
  const changed = { ...account, ...change, account_number_masked: null, notes: null, is_active: false };
  expect((await shop.api.put<unknown>(`/bank-accounts/${account.id}`, change)).data).toEqual(changed);
  expect(await list()).toMatchObject([{ bank_name: 'Zeta' }, { bank_name: 'Alpha' }, changed]);

  for (let time = 0; time < 2; time += 1) {
    const { data } = await shop.api.delete<unknown>(`/bank-accounts/${account.id}`);
    expect(data).toEqual({ message: 'Bank account deleted.' });
  }
  expect(await list()).toHaveLength(2);
});

test.each([
  ['post', '', { bank_name: 5 }, 422, { errors: { bank_name: ['The bank name field is required.'] } }],
  ['put', '/none', { bank_name: 'U' }, 422, { errors: { account_name: ['The account name field is required.'] } }],
  ['put', '/none', { bank_name: 'U', account_name: 'N' }, 404, { message: 'Bank account not found.' }],
])('%s %s with %j is refused', async (method, path, data, status, reply) => {
  const request = { method, url: `/bank-accounts${path}`, data };
  await expect(shop.api.request(request)).rejects.toMatchObject({ response: { status, data: reply } });
  expect(await list()).toEqual([]);
});
