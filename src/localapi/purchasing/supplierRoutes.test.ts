import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import type { SupplierRecord } from '@/rules/records/SupplierRecord';
import { refusal } from '@/testing/refusal';
import { openShop, type Shop } from '@/testing/shop';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

const URL = '/inventory/suppliers';
const missing = { response: { status: 404, data: { message: 'Supplier not found.' } } };

async function create(body: object): Promise<SupplierRecord> {
  const { data, status } = await shop.api.post<SupplierRecord>(URL, body);
  expect(status).toBe(201);
  return data;
}

async function list(params = {}): Promise<string[]> {
  const { data } = await shop.api.get<{ data: SupplierRecord[]; total: number }>(URL, { params });
  expect(data.total).toBe(data.data.length);
  return data.data.map(({ name }) => name);
}

test('a save replaces the whole supplier', async () => {
  const contact = { contact_person: 'Ana Cruz', phone: '0917 555', email: 'ana@mercury.ph', tin: '123-456' };
  const place = { address: 'Cebu', notes: 'Pays in cash' };
  const made = await create({ name: ' Mercury ', ...contact, ...place, phone: ' 0917 555 ', is_active: false });
  const { id } = made;
  expect(made).toEqual({ id, name: 'Mercury', ...contact, ...place, is_active: false, goods_receipts_count: 0 });

  const { data: saved } = await shop.api.put<unknown>(`${URL}/${id}`, {
    name: 'MERCURY',
    notes: ' ',
    is_active: 'false',
  });
  const nothing = { contact_person: null, phone: null, email: null, tin: null, address: null, notes: null };
  expect(saved).toEqual({ id, name: 'MERCURY', ...nothing, is_active: true, goods_receipts_count: 0 });
  expect((await shop.api.get<unknown>(`${URL}/${id}`)).data).toEqual(saved);
});

test.each([
  [{ name: ' ', email: 'ana' }, refusal('The supplier name is required.', 'name')],
  [{ name: 'mercury', email: 'ana@mercury' }, refusal('The email must be a valid email address.', 'email')],
  [{ name: 'New', email: 'ana @mercury.ph' }, refusal('The email must be a valid email address.', 'email')],
  [{ name: 'mercury' }, refusal('A supplier with this name already exists.', 'name')],
])('%j is refused for new and for existing suppliers', async (body, reason) => {
  await create({ name: 'Mercury' });
  const { id } = await create({ name: 'Other' });
  await expect(shop.api.post(URL, body)).rejects.toMatchObject(reason);
  await expect(shop.api.put(`${URL}/${id}`, body)).rejects.toMatchObject(reason);
  await expect(shop.api.put(`${URL}/nobody`, body)).rejects.toMatchObject(missing);
  expect(await list()).toEqual(['Mercury', 'Other']);
});

test('the list is found by name, person or phone', async () => {
  await create({ name: 'zuellig', phone: '0917 555' });
  await create({ name: 'Mercury', contact_person: 'Zoe', email: '0917@mercury.ph' });
  await create({ name: 'Unilab', is_active: 0 });
  expect(await list()).toEqual(['Mercury', 'Unilab', 'zuellig']);
  expect(await list({ search: ' z ' })).toEqual(['Mercury', 'zuellig']);
  expect(await list({ search: '0917' })).toEqual(['zuellig']);
  expect(await list({ active_only: 1 })).toEqual(['Mercury', 'zuellig']);
  expect(await list({ active_only: true })).toHaveLength(3);
});

test('a supplier whose name was copied with gaps is found, and not entered again', async () => {
  await create({ name: 'Sto.  Niño\u00A0Trading' });
  expect(await list({ search: 'sto nino trading' })).toHaveLength(1);
  await expect(create({ name: 'Sto. Niño Trading' })).rejects.toMatchObject(
    refusal('A supplier with this name already exists.', 'name'),
  );
});

test('a supplier with receipts, even cancelled ones, can only be switched off', async () => {
  const { id } = await create({ name: 'Mercury' });
  const receipt = { supplier_id: id, receipt_date: '2026-03-02', created_at: '2026-03-02' };
  await insertRow(shop.db, 'goods_receipts', { ...receipt, id: 'r1', status: 'cancelled' });
  const { data } = await shop.api.get<SupplierRecord>(`${URL}/${id}`);
  expect(data.goods_receipts_count).toBe(0);
  const reason = refusal('Mercury has purchase orders — deactivate it instead.', 'supplier');
  await expect(shop.api.delete(`${URL}/${id}`)).rejects.toMatchObject(reason);

  await shop.db.run('DELETE FROM goods_receipts');
  expect((await shop.api.delete<unknown>(`${URL}/${id}`)).data).toEqual({ message: 'Supplier deleted.' });
  await expect(shop.api.delete(`${URL}/${id}`)).rejects.toMatchObject(missing);
});
