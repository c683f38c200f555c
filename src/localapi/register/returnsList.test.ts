import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import type { AppDb } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import type { ReturnListRow } from '@/rules/records/ReturnRecord';
import { addCustomer } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
  const { db } = shop;
  await addCustomer(db, 'nina', { name: 'Niña Cruz' });
  const at = '2026-03-01T00:00:00.000Z';
  const sale = { subtotal: 0, total_amount: 0, transacted_at: at, created_at: at };
  await insertRow(db, 'pos_transactions', { id: 's1', transaction_no: 'SI-000001', ...sale });
  await insertRow(db, 'pos_transactions', { id: 's2', transaction_no: 'SI-000002', customer_name: 'Ben', ...sale });
  await insertRow(db, 'pos_transactions', { id: 's3', transaction_no: 'SI-000003', customer_id: 'nina', ...sale });
  const order = { customer_id: 'nina', status: 'confirmed', subtotal: 0, total_amount: 0 };
  await insertRow(db, 'orders', { id: 'o1', order_no: 'SO-000001', order_date: at, created_at: at, ...order });

  const cash = { reason: 'damaged', refund_method: 'cash', refund_amount: 1050 };
  const onPos = (no: number, sale_id: string, created_at: string, more = {}) =>
    insertRow(db, 'pos_returns', { id: `r${no}`, return_no: `RET-00000${no}`, sale_id, ...cash, created_at, ...more });
  await onPos(1, 's1', '2026-03-01T15:59:59.000Z', { reason: 'changed_mind' });
  await onPos(2, 's2', '2026-03-01T16:00:00.000Z');
  await onPos(3, 's3', '2026-03-02T01:00:00.000Z', { refund_method: 'account', customer_id: 'nina' });
  const back = { order_id: 'o1', customer_id: 'nina', reason: 'other', amount: 20_000 };
  await insertRow(db, 'order_returns', {
    id: 'r4',
    return_no: 'RET-000004',
    credit_action: 'adjust_order',
    requested_at: '2026-03-01T16:30:00.000Z',
    created_at: '2026-03-09T00:00:00.000Z',
    ...back,
  });
  const asked = { credit_action: 'replacement', created_at: '2026-03-03T00:00:00.000Z' };
  await insertRow(db, 'order_returns', { id: 'r5', status: 'pending', ...asked, ...back });
});
afterEach(() => shop.close());

async function list(params: object = {}) {
  return (await shop.api.get<{ data: ReturnListRow[]; total: number }>('/returns', { params })).data;
}

test.each([
  [{}, ['r5', 'r3', 'r4', 'r2', 'r1']],
  [{ status: 'pending' }, ['r5']],
  [{ status: 'completed' }, ['r3', 'r4', 'r2', 'r1']],
  [{ status: 'lost' }, []],
  [{ search: 'ret-000002' }, ['r2']],
  [{ search: ' so-0 ', status: 'completed' }, ['r4']],
  [{ search: 'SI-000003' }, ['r3']],
  [{ search: 'NIÑA' }, ['r5', 'r3', 'r4']],
  [{ search: 'walk-in' }, ['r1']],
  [{ search: 'ben' }, ['r2']],
  [{ search: '%' }, []],
  [{ from: '2026-03-02', to: '2026-03-02' }, ['r3', 'r4', 'r2']],
  [{ from: '2026-3-2', to: '2026-02-30' }, ['r5', 'r3', 'r4', 'r2', 'r1']],
  [{ per_page: 2, page: 2 }, ['r4', 'r2']],
  [{ page: 9 }, []],
])('%j finds %j', async (params, found) => {
  expect((await list(params)).data.map(({ id }) => id)).toEqual(found);
});

test('a return without a readable date is listed', async () => {
  await shop.db.run("UPDATE pos_returns SET created_at = 'unknown' WHERE id = 'r1'");
  expect(await list({ search: 'walk-in' })).toMatchObject({ data: [{ id: 'r1' }], total: 1 });
});

test('both kinds are listed in one form, by the same reads however many there are', async () => {
  const reads = vi.spyOn(shop.db, 'all');
  const { data, ...page } = await list({ per_page: 1 });
  const few = reads.mock.calls.length;
  expect(page).toEqual({ current_page: 1, last_page: 5, per_page: 1, total: 5 });
  expect(data).toEqual([
    {
      id: 'r5',
      source: 'order',
      return_no: '',
      reference_no: 'SO-000001',
      reference_id: 'o1',
      customer_name: 'Niña Cruz',
      reason: 'other',
      credit_action: 'replacement',
      total_return_value: 200,
      status: 'pending',
      requested_at: '2026-03-03T00:00:00.000Z',
    },
  ]);
  reads.mockClear();
  const all = await list();
  expect(reads).toHaveBeenCalledTimes(few);
  expect(all.data[2]).toMatchObject({ credit_action: 'account_credit', requested_at: '2026-03-01T16:30:00.000Z' });
  expect(all.data[1]).toMatchObject({ credit_action: 'account_credit', customer_name: 'Niña Cruz' });
  expect(all.data[4]).toEqual({
    id: 'r1',
    source: 'pos',
    return_no: 'RET-000001',
    reference_no: 'SI-000001',
    reference_id: 's1',
    customer_name: 'Walk-in',
    reason: 'customer_changed_mind',
    credit_action: 'cash_refund',
    total_return_value: 10.5,
    status: 'completed',
    requested_at: '2026-03-01T15:59:59.000Z',
  });
});

test.each([{}, { search: 'so-0' }])('%j leaves out a request that is decided at that moment', async (params) => {
  const quiet = { ...shop.db };
  shop.db.all = async <T>(...request: Parameters<AppDb['all']>) => {
    const rows = await quiet.all<T>(...request);
    if (JSON.stringify(rows).includes('"position"')) await quiet.run("DELETE FROM order_returns WHERE id = 'r5'");
    return rows;
  };
  const { data } = await list(params);
  expect(data.map(({ id }) => id)).toEqual((await list(params)).data.map(({ id }) => id));
});

test('one of four rights opens the list', async () => {
  shop.as(await addStaff(shop.db, 'Ana', ['orders.return']));
  expect((await list()).total).toBe(5);
  shop.as(await addStaff(shop.db, 'Ben', ['payments.read'], '3333'));
  await expect(list()).rejects.toMatchObject({ response: { status: 403 } });
});
