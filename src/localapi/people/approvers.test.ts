import axios from 'axios';
import { afterEach, beforeEach, expect, test } from 'vitest';

import { createAdapter } from '@/localapi/core/adapter';
import { assertCan, signedIn } from '@/localapi/core/guards';
import { Router } from '@/localapi/core/Router';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import { requireApprover } from './approvers';
import { getSessionUser } from './users';

let shop: Shop;
let cashier: { id: string };
beforeEach(async () => {
  shop = await openShop();
  cashier = await addStaff(shop.db, 'Cora', 'role_cashier', '2222');
  await addStaff(shop.db, 'Manny', 'role_manager', '3333');
});
afterEach(() => shop.close());

const router = new Router()
  .patch('/approve', async (context) => {
    const approver = await requireApprover(context, 'inventory.approve_adjustment');
    return [approver.name, signedIn(context).name];
  })
  .patch('/operate', (context) => assertCan(signedIn(context), 'payments.delete', 'You can’t void payments.'));

async function send(url: string, user: { id: string } | null, pin?: string) {
  const adapter = createAdapter(shop.db, router, () => user && getSessionUser(shop.db, user.id));
  const headers = pin === undefined ? {} : { 'X-Approver-Pin': pin };
  const { status, data } = await axios.patch<unknown>(url, {}, { adapter, headers, validateStatus: () => true });
  return { status, data };
}

const BAD_PIN = 'The PIN must be between 4 and 6 digits.';
const NO_APPROVER = {
  message: 'Invalid PIN, or that user cannot approve this request.',
  error_code: 'INVALID_APPROVER_PIN',
};

test.each([
  ['3333', 200, ['Manny', 'Manny']],
  ['1234', 200, ['Owner', 'Owner']],
  ['2222', 403, NO_APPROVER],
  ['9999', 403, NO_APPROVER],
  ['', 422, { message: BAD_PIN, errors: { approver_pin: [BAD_PIN] } }],
  ['1234567', 422, { message: BAD_PIN, errors: { approver_pin: [BAD_PIN] } }],
  [undefined, 403, { message: 'This action is unauthorized.' }],
])('a cashier with the approver PIN %j gets %i', async (pin, status, data) => {
  expect(await send('/approve', cashier, pin)).toEqual({ status, data });
});

test('a PIN stands in for a permission, not for being signed in', async () => {
  expect(await send('/approve', null, '3333')).toEqual({ status: 401, data: { message: 'Unauthenticated.' } });
});

test('an operation refuses its actor in its own words', async () => {
  expect(await send('/operate', cashier)).toEqual({
    status: 422,
    data: { message: 'You can’t void payments.', errors: {} },
  });
});
