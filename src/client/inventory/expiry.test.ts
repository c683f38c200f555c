import { expect, test } from 'vitest';

import { addLot, addProduct } from '@/testing/rows';
import { openShop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import { fetchExpiry, mapExpiryBatch, requestDisposal } from './expiry';

test('who may not decide it asks for a lot’s disposal, and the lot shows that it waits', async () => {
  // The last minutes of March 2 in the shop.
  const shop = await openShop({ at: '2026-03-02T15:50:00Z' });
  await addProduct(shop.db, 'syrup', { onHand: 15, track_batches: 1 });
  await addLot(shop.db, 'old', 'syrup', 5, { expiry_date: '2026-03-01' });
  await addLot(shop.db, 'last', 'syrup', 10.5, { expiry_date: '2026-03-02' });
  shop.as(await addStaff(shop.db, 'Cora', ['inventory.dispose', 'inventory.read']));
  const { page, summary } = await fetchExpiry('critical', 1);
  expect(summary).toEqual({ expired: 1, critical: 1, warning: 1, pending: 0 });
  expect(page.rows).toMatchObject([{ lot: 'last', daysLeft: 0, remaining: 10.5, pendingDisposal: false }]);

  const disposal = { lot: page.rows[0]!, quantity: '1,000', reason: 'near_expiry', notes: ' ' } as const;
  await expect(requestDisposal(disposal)).rejects.toThrow();
  expect(await requestDisposal({ ...disposal, quantity: '10.5' })).toBe(false);
  const after = await fetchExpiry('', 1);
  expect(after.summary.pending).toBe(1);
  expect(after.page.rows).toMatchObject([
    { lot: 'old', daysLeft: -1 },
    { lot: 'last', pendingDisposal: true },
  ]);
  shop.as('owner');
  expect(await requestDisposal({ ...disposal, quantity: '0.5' })).toBe(true);
  await shop.close();
});

test('a lot that lies in no warehouse is not disposed of', async () => {
  const lot = mapExpiryBatch({ id: 7, warehouse_id: 3, has_pending_disposal: '1' });
  expect(lot).toMatchObject({ id: '7', product: 'Product', warehouseId: null, daysLeft: null, pendingDisposal: false });
  await expect(requestDisposal({ lot, quantity: '1', reason: 'other', notes: '' })).rejects.toThrow(
    'This batch has no warehouse.',
  );
});
