import { expect, test } from 'vitest';

import { openServerShop } from '@/testing/serverShop';

test('whatever the customers of a sample workspace owe can be opened', async () => {
  const shop = await openServerShop('sample');
  const { data: owed } = (await shop.api.get('/reports/aging/invoices')).data;
  expect(owed.length).toBeGreaterThan(0);
  for (const { id, outstanding } of owed) {
    expect((await shop.api.get(`/invoices/${id}`)).data.data.amount_due).toBe(outstanding);
  }
  shop.close();
});
