import { afterEach, beforeEach, expect, test } from 'vitest';

import { fetchApprovals, reviewApproval } from '@/client/admin/approvals';
import { openServerShop } from '@/testing/serverShop';

import { createExpense, fetchExpense, fetchExpenses } from './expenses';

let shop: Awaited<ReturnType<typeof openServerShop>>;
beforeEach(async () => {
  shop = await openServerShop();
});
afterEach(() => shop.close());

const ICE = {
  description: 'Ice',
  amount: 50,
  taxAmount: 0,
  expenseDate: '2026-03-02',
  categoryId: null,
  paymentMethodId: null,
  vendor: '',
  referenceNo: '',
  notes: '',
  posSessionId: null,
  deductsFromTill: false,
};

test('a cashier’s expense waits for a supervisor, and keeps what was decided', async () => {
  await shop.db.run("INSERT INTO role_permissions (role_id, permission) VALUES ('role_cashier', 'expenses.create')");
  await shop.as('cashier@example.com');
  const { id, status } = await createExpense(ICE, 'ice');
  const { id: other } = await createExpense(ICE, 'more ice');
  expect(status).toBe('pending');

  await shop.as('owner@example.com');
  const all = { status: '', search: '', from: '', to: '', page: 1 };
  expect((await fetchExpenses({ ...all, status: 'pending' })).total).toBe(2);
  for (const approval of (await fetchApprovals({ type: 'expense' })).items) {
    await reviewApproval(approval, approval.id === id, 'Too much ice');
  }
  expect(await fetchExpense(id)).toMatchObject({ status: 'approved' });
  expect(await fetchExpense(other)).toMatchObject({ status: 'rejected', rejectionReason: 'Too much ice' });
});
