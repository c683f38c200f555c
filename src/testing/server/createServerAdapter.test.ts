/*
 * Checks when a write sent under an idempotency key is answered from memory and when it is
 * recorded anew. Each test gets a newly opened shop, and the writes in question share one key.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';

import { openServerShop } from '@/testing/serverShop';

let shop: Awaited<ReturnType<typeof openServerShop>>;
beforeEach(async () => {
  shop = await openServerShop();
});
afterEach(() => shop.close());

const KEYED = { headers: { 'Idempotency-Key': 'one' } };

test('a write that arrives twice is recorded once, and another under its key as well', async () => {
  const { data: nena } = await shop.api.post('/customers', { type: 'company', company_name: 'Nena' });
  const set = (hold: boolean) => shop.api.post(`/customers/${nena.id}/credit/hold`, { hold, reason: 'Bill' }, KEYED);
  // Both are sent before either is answered, so the second arrives while the first is still being
  // recorded.
  const [first, second] = await Promise.all([set(true), set(true)]);
  expect(second.data).toEqual(first.data);
  await set(false);
  // One entry for the pair and one for the release, whose body differs.
  expect((await shop.api.get(`/customers/${nena.id}/credit/logs`)).data.data).toHaveLength(2);
});

test('an answer is repeated to the same person for the same request alone, and a refusal to nobody', async () => {
  // The cashier sends the same expense at the end, so the role is given the permission first.
  await shop.db.run("INSERT INTO role_permissions (role_id, permission) VALUES ('role_cashier', 'expenses.create')");
  const buy = async (description: string) => {
    const body = { description, amount: 50, expense_date: '2026-03-02' };
    return (await shop.api.post('/expenses', body, KEYED)).data.id;
  };
  await expect(buy('')).rejects.toMatchObject({ response: { status: 422 } });
  const ice = await buy('Ice');
  expect(await buy('Ice')).toBe(ice);
  await shop.as('cashier@example.com');
  expect(await buy('Ice')).not.toBe(ice);
});
