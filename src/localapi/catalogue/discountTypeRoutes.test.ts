import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { refusal } from '@/testing/refusal';
import { openShop, type Shop } from '@/testing/shop';

import { createDiscountTypeTx, listAllDiscountTypes } from './discountTypes';

let shop: Shop;

beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

interface DiscountRecord {
  id: string;
  name: string;
}

async function list() {
  return (await shop.api.get<{ data: DiscountRecord[] }>('/discount-types')).data.data;
}

async function create(body: object) {
  const { data, status } = await shop.api.post<{ data: DiscountRecord }>('/discount-types', body);
  expect(status).toBe(201);
  return data.data;
}

test('a fixed amount travels in pesos and is stored in centavos', async () => {
  const body = { name: ' Loyal ', code: 'loyal', type: 'fixed_amount', value: '12.5', applies_to: 'line_item' };
  const created = await create({ ...body, requires_id: 1, id_label: 'Card', modules_visibility: ['pharmacy'] });
  expect(created).toEqual({
    id: expect.any(String),
    name: 'Loyal',
    code: 'loyal',
    type: 'fixed_amount',
    value: 12.5,
    value_display: '₱12.5',
    requires_id: true,
    id_label: 'Card',
    id_placeholder: null,
    is_philhealth: false,
    modules_visibility: ['pharmacy'],
    applies_to: 'line_item',
    requires_approval: false,
    requires_vat_exemption: false,
    is_active: true,
    is_system: false,
    sort_order: 0,
    description: null,
  });
  expect((await list()).map(({ name }) => name)).toEqual(['Loyal', 'Senior Citizen', 'PWD']);
  expect((await listAllDiscountTypes(shop.db))[0]).toMatchObject({ value: 1250, appliesTo: 'line_item' });
});

test('a discount type can be given its place among the others', async () => {
  await shop.db.transaction(async (tx) => {
    await createDiscountTypeTx(tx, { name: 'Staff', type: 'percentage', value: 5, sort_order: 2 });
    await createDiscountTypeTx(tx, { name: 'Birthday', type: 'percentage', value: 5 });
  });
  expect((await list()).map(({ name }) => name)).toEqual(['Birthday', 'Senior Citizen', 'PWD', 'Staff']);
});

test('a save changes what the body names, never the code or the kind', async () => {
  const { id } = await create({ name: 'Promo', code: 'promo', value: 100, modules_visibility: [], is_active: false });
  const change = { value: 7.5, code: 'x', type: 'fixed_amount', modules_visibility: 'pos', requires_approval: '1' };
  const { data } = await shop.api.patch<unknown>(`/discount-types/${id}`, change);
  expect(data).toMatchObject({
    data: { name: 'Promo', code: 'promo', type: 'percentage', value: 7.5, value_display: '7.5%', is_active: false },
  });
  expect(data).toMatchObject({ data: { modules_visibility: ['pos'], requires_approval: true } });
});

const NO_NUMBER = refusal('The value field must be a number of at least 0.', 'value');
const ABOVE_100 = refusal('The value field must not be greater than 100.', 'value');
const VAT = refusal('A discount that removes VAT must be a percentage.', 'requires_vat_exemption');
const missing = { response: { status: 404, data: { message: 'Discount type not found.' } } };
test.each([
  ['post', '', { value: -1 }, refusal('The name field is required.', 'name')],
  ['post', '', { name: 'Promo', code: 'sc' }, NO_NUMBER],
  ['post', '', { name: 'Promo', value: ' ' }, NO_NUMBER],
  ['post', '', { name: 'Promo', value: -1, type: 'fixed_amount' }, NO_NUMBER],
  ['post', '', { name: 'Promo', value: 100.5, type: 'percent' }, ABOVE_100],
  ['post', '', { name: 'Promo', value: 0, code: ' sc ' }, refusal('The code has already been taken.', 'code')],
  ['post', '', { name: 'Promo', value: 50, type: 'fixed_amount', requires_vat_exemption: true, is_active: false }, VAT],
  ['patch', '/none', { name: '' }, missing],
  ['patch', '/amount', { name: '' }, refusal('The name field is required.', 'name')],
  ['patch', '/amount', { value: null }, NO_NUMBER],
  ['patch', '/amount', { requires_vat_exemption: true }, VAT],
  ['delete', '/none', {}, missing],
  ['delete', '/amount', {}, refusal('System discount types cannot be deleted.')],
])('%s %s with %j is refused', async (method, path, data, reason) => {
  await insertRow(shop.db, 'discount_types', {
    id: 'amount',
    name: 'Amount',
    type: 'fixed_amount',
    value: 5000,
    is_system: 1,
  });
  const before = await list();
  const refused = shop.api.request({ method, url: `/discount-types${path}`, data });
  await expect(refused).rejects.toMatchObject(reason);
  expect(await list()).toEqual(before);
});

test('a stored amount that removes VAT counts as switched off, and can be', async () => {
  const amount = { id: 'old', name: 'Old', type: 'fixed_amount', value: 5000, requires_vat_exemption: 1 };
  await insertRow(shop.db, 'discount_types', amount);
  const rule = (await listAllDiscountTypes(shop.db)).find(({ id }) => id === 'old');
  expect(rule).toMatchObject({ value: 5000, isActive: false, requiresVatExemption: false });
  const change = (body: object) => shop.api.patch<unknown>('/discount-types/old', body);
  await expect(change({ name: 'New' })).rejects.toMatchObject(VAT);
  expect((await change({ is_active: false })).data).toMatchObject({ data: { is_active: false } });
  expect((await change({ is_active: true, requires_vat_exemption: false, value: 150 })).data).toMatchObject({
    data: { is_active: true, value: 150 },
  });
});

test('a deleted discount type stays in the list, switched off', async () => {
  const [senior] = await list();
  const { data } = await shop.api.delete<unknown>(`/discount-types/${senior?.id}`);
  expect(data).toEqual({ message: 'Discount type deactivated.' });
  expect((await list())[0]).toEqual({ ...senior, is_active: false });
});
