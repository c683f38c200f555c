/*
 * Tests the approvals inbox in two ways: pure functions are fed made-up users and requests, and
 * round trips let a clerk's stock adjustment pass through an opened shop's API and come back as a
 * request. The mode of the app is state that the tests share, so it is reset after each one. A
 * round trip needs the shop opened, the product added and the clerk signed in, in that order,
 * before the adjustment is posted.
 */
import { afterEach, expect, test } from 'vitest';

import { setActiveMode } from '@/rules/activeMode';
import { guest } from '@/testing/guest';
import { addProduct } from '@/testing/rows';
import { openShop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import {
  approvalTypesFor,
  canSeeApprovals,
  fetchApprovalCount,
  fetchApprovals,
  mapApproval,
  reviewApproval,
  reviewBody,
} from './approvals';

/**
 * A role carries its permissions as objects with a name, so the plain names are wrapped here.
 */
const holding = (...names: string[]) => guest({ role: { permissions: names.map((name) => ({ name })) } });

// Without the reset, the local mode that one test sets would carry over and let users without
// permissions pass the online checks.
afterEach(() => setActiveMode(null));

test('the badge counts what waits for a decision', async () => {
  const shop = await openShop();
  await addProduct(shop.db, 'syrup', { onHand: 5 });
  shop.as(await addStaff(shop.db, 'Clerk', ['inventory.adjust']));
  await shop.api.post('/inventory/adjustments', { product_id: 'syrup', quantity: -1, reason: 'lost' });
  expect(await fetchApprovalCount()).toBe(1);
  await shop.close();
});

test('online the inbox needs its own permission and one of the kinds', () => {
  const viewer = holding('approvals.view');
  const approver = holding('approvals.view', 'expenses.approve');
  // The viewer has the inbox but no kind to decide on, and the last user has a kind but not the
  // inbox, so both are refused.
  expect([null, viewer, approver, holding('expenses.approve')].map(canSeeApprovals)).toEqual([
    false,
    false,
    true,
    false,
  ]);
  expect(approvalTypesFor(approver).map(({ key }) => key)).toEqual(['expense']);
  // The permission is still there; switching the module off is enough to remove the kind.
  expect(approvalTypesFor({ ...approver, modules: { expenses: false } })).toEqual([]);
});

test('in local mode everybody sees the inbox, with the kinds whose module is on', () => {
  setActiveMode('offline');
  const user = guest({ modules: { invoices: false } });
  expect(canSeeApprovals(user)).toBe(true);
  // Seven kinds, less the one under the invoices module, leave six, although this guest was given
  // no permission.
  expect(approvalTypesFor(user)).toHaveLength(6);
  expect(canSeeApprovals(null)).toBe(false);
});

// A blank note counts as none. Approving a `pos_void` drops even a written note, while a refusal
// names its field also when the note is empty.
test.each([
  ['disposal', true, ' ', undefined],
  ['disposal', true, ' seen ', { review_notes: 'seen' }],
  ['pos_void', true, 'seen', undefined],
  ['stock_adjustment', false, 'no', { review_notes: 'no' }],
  ['disposal', false, '', { decline_reason: null }],
  ['expense_void', false, 'no', { reason: 'no' }],
  ['order_return', false, 'no', { rejection_reason: 'no' }],
])('a decision on a %s (approved: %s, note "%s") sends %j', (type, approve, note, body) => {
  expect(reviewBody(type, approve, note)).toEqual(body);
});

test('a clerk sees a request and decides on it with the PIN of somebody who may', async () => {
  const shop = await openShop();
  await addProduct(shop.db, 'syrup', { onHand: 5 });
  shop.as(await addStaff(shop.db, 'Clerk', ['inventory.adjust']));
  await shop.api.post('/inventory/adjustments', { product_id: 'syrup', quantity: -1, reason: 'lost' });
  const { items, lastPage } = await fetchApprovals({ type: 'stock_adjustment', page: 1 });
  expect(lastPage).toBe(1);
  expect(items).toMatchObject([
    { typeLabel: 'Stock adjustment', requestedBy: 'Clerk', amount: null, canReview: false },
  ]);
  // The fallback has no addresses, so an empty list would fail below with another error than the
  // expected 403.
  const [request = mapApproval({})] = items;
  // The refusal has to leave the request pending, because the same one is approved with a PIN
  // right after.
  await expect(reviewApproval(request, true, '')).rejects.toMatchObject({ response: { status: 403 } });
  await reviewApproval(request, true, '', '1234');
  expect(await fetchApprovals({})).toEqual({ items: [], lastPage: 1 });
  await expect(reviewApproval(mapApproval({}), false, 'no')).rejects.toThrow("This request can't be reviewed here.");
  await shop.close();
});
