import { afterEach, beforeEach, expect, test } from 'vitest';

import { refusal } from '@/testing/refusal';
import { addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: '2026-03-02T09:00:00+08:00' });
  await addProduct(shop.db, 'syrup', { onHand: 20, track_batches: 1 });
});
afterEach(() => shop.close());

async function expiring(params = {}) {
  const { data } = await shop.api.get<{ data: { data: { id: string }[]; total: number }; summary: object }>(
    '/inventory/expiry',
    { params },
  );
  return { ...data, ids: data.data.data.map(({ id }) => id) };
}

function dispose(body: object, lot = 'A') {
  return shop.api.post<{ data: { id: string } }>(`/inventory/batches/${lot}/dispose`, {
    disposed_quantity: 1,
    reason: 'expired',
    ...body,
  });
}

test('lots are listed up to 90 days ahead, in ranges that overlap', async () => {
  const days = ['2026-03-01', '2026-03-02', '2026-03-10', '2026-04-02', '2026-05-31', '2026-06-01'];
  for (const [index, expiry_date] of days.entries()) await addLot(shop.db, `${index}`, 'syrup', 1, { expiry_date });
  await addLot(shop.db, 'never', 'syrup', 1);
  await addLot(shop.db, 'empty', 'syrup', 0, { expiry_date: '2026-03-01' });
  await shop.db.run('UPDATE product_batches SET is_active = 0 WHERE id = ?', ['0']);

  const all = await expiring();
  expect(all.ids).toEqual(['0', '1', '2', '3', '4']);
  expect(all.summary).toEqual({ expired: 1, critical: 1, warning: 2, monitor: 4, pending_approval: 0 });
  expect(all.data.data).toMatchObject([
    { days_until_expiry: -1, urgency_level: 'expired' },
    { days_until_expiry: 0, urgency_level: 'critical' },
    { days_until_expiry: 8, urgency_level: 'warning' },
    { days_until_expiry: 31, urgency_level: 'monitor' },
    { days_until_expiry: 90, urgency_level: 'monitor' },
  ]);
  expect(all.data.data[1]).toEqual({
    id: '1',
    product_id: 'syrup',
    product: { id: 'syrup', name: 'syrup', base_unit: 'pc' },
    lot_number: '1',
    batch_no: '1',
    expiry_date: '2026-03-02',
    days_until_expiry: 0,
    urgency_level: 'critical',
    remaining_quantity: 1,
    warehouse_id: 'main',
    warehouse: { id: 'main', name: 'Main Warehouse' },
    has_pending_disposal: false,
  });
  expect(await expiring({ urgency: 'warning', per_page: 1, page: 2 })).toMatchObject({
    ids: ['2'],
    data: { total: 2 },
  });
  expect((await expiring({ urgency: 'soon' })).ids).toHaveLength(5);
});

test('a disposal that is sent again after a lost answer counts once', async () => {
  await addLot(shop.db, 'A', 'syrup', 10);
  const body = { disposed_quantity: 3, reason: 'damaged' };
  const headers = { 'Idempotency-Key': 'k1' };
  const send = () => shop.api.post('/inventory/batches/A/dispose', body, { headers });
  const { data } = await send();
  expect((await send()).data).toEqual(data);
  expect(await shop.db.all('SELECT qty_remaining FROM product_batches')).toEqual([{ qty_remaining: 7 }]);
});

test('a disposal waits for a manager, who can approve it at any lot’s address, or decline it', async () => {
  const clerk = await addStaff(shop.db, 'Cora', ['inventory.dispose']);
  await addLot(shop.db, 'A', 'syrup', 5, { expiry_date: '2026-03-05' });
  shop.as(clerk);
  const first = await dispose({ disposed_quantity: '4', reason: 'near_expiry', notes: ' box wet ' });
  expect(first).toMatchObject({
    status: 201,
    data: { message: 'Disposal request submitted for approval.', data: { status: 'pending' } },
  });
  const second = await dispose({ disposed_quantity: 2 });
  const url = (reply: typeof first, decision: string) =>
    `/inventory/batches/other/disposals/${reply.data.data.id}/${decision}`;

  shop.as('owner');
  expect(await expiring()).toMatchObject({
    data: { data: [{ has_pending_disposal: true }] },
    summary: { pending_approval: 1 },
  });
  expect((await shop.api.patch<unknown>(url(first, 'approve'))).data).toEqual({ message: 'Disposal approved.' });
  await expect(shop.api.patch(url(first, 'approve'))).rejects.toMatchObject(refusal('Already approved.'));
  await expect(shop.api.patch(url(second, 'approve'))).rejects.toMatchObject(
    refusal('Not enough stock left in that lot.'),
  );
  expect((await shop.api.patch<unknown>(url(second, 'decline'))).data).toEqual({ message: 'Disposal declined.' });
  await expect(shop.api.patch(url(second, 'approve'))).rejects.toMatchObject(refusal('Already declined.'));
  await expect(shop.api.patch('/inventory/batches/A/disposals/none/approve')).rejects.toMatchObject(
    refusal('Disposal not found.'),
  );
  const disposals = await shop.db.all(
    `SELECT status, reason, note, users.name AS decider FROM batch_disposals JOIN users ON users.id = decided_by
    ORDER BY batch_disposals.rowid`,
  );
  expect(disposals).toEqual([
    { status: 'approved', reason: 'expired', note: '(near_expiry) box wet', decider: 'Owner' },
    { status: 'declined', reason: 'expired', note: null, decider: 'Owner' },
  ]);
  expect(await shop.db.all('SELECT qty, batch_id, note FROM inventory_transactions')).toEqual([
    { qty: -4, batch_id: 'A', note: 'Disposal · expired' },
  ]);
});

test('people who may approve disposals dispose at once', async () => {
  await addLot(shop.db, 'A', 'syrup', 0.3);
  expect((await dispose({ disposed_quantity: 0.1 + 0.2 })).data).toMatchObject({
    message: 'Disposal recorded.',
    data: { status: 'approved' },
  });
  expect(await shop.db.all('SELECT qty_remaining FROM product_batches')).toEqual([{ qty_remaining: 0 }]);
});

test.each([
  [{ disposed_quantity: 'x' }, 'A', 'Enter a quantity above zero.', 'disposed_quantity'],
  [{ disposed_quantity: 0 }, 'A', 'Enter a quantity above zero.', 'disposed_quantity'],
  [{ reason: 'stolen' }, 'A', 'Pick a reason.', 'reason'],
  [{}, 'none', 'Lot not found.', undefined],
  [{ disposed_quantity: 5.1 }, 'A', 'Only 5 left in that lot.', undefined],
])('a disposal of %j from lot %s is refused', async (body, lot, message, field) => {
  await addLot(shop.db, 'A', 'syrup', 5);
  await expect(dispose(body, lot)).rejects.toMatchObject(refusal(message, field));
});
