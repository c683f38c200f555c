import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { refusal } from '@/testing/refusal';
import { addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { readCart } from './cart';
import { assertListedPrices, priceCart } from './cartPricing';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
  const now = new Date().toISOString();
  await insertRow(shop.db, 'price_levels', { id: 'old', name: 'Old', is_active: 0 });
  await insertRow(shop.db, 'customers', {
    id: 'ana',
    name: 'Ana',
    price_level_id: 'pl_wholesale',
    created_at: now,
    updated_at: now,
  });
  await insertRow(shop.db, 'discount_types', {
    id: 'senior',
    name: 'Elder',
    type: 'percentage',
    value: 20,
    requires_id: 1,
    requires_vat_exemption: 1,
  });
  await insertRow(shop.db, 'discount_types', { id: 'ten', name: 'Ten', type: 'percentage', value: 10 });
  await insertRow(shop.db, 'discount_types', { id: 'off', name: 'Off', type: 'percentage', value: 10, is_active: 0 });
  const pack = { purchase_pack_size: 12, purchase_pack_unit: ' dozen ' };
  await addProduct(shop.db, 'soap', { selling_price: 2500, vat_rate: 0.12, ...pack });
  await addProduct(shop.db, 'rice', { selling_price: 5000, tax_class: 'vat_exempt', vat_rate: 0 });
  await addProduct(shop.db, 'gone', { is_active: 0 });
  await addProduct(shop.db, 'cola', { selling_price: 1000, vat_rate: 0.12, purchase_pack_size: 6 });
  await insertRow(shop.db, 'product_uoms', {
    id: 'u24',
    product_id: 'cola',
    name: 'case',
    pack_size: 24,
    price: 20_000,
  });
  for (const [level, price] of [
    ['pl_wholesale', 2000],
    ['old', 1500],
  ] as const) {
    await insertRow(shop.db, 'product_prices', { product_id: 'soap', price_level_id: level, price });
  }
  await insertRow(shop.db, 'product_prices', { product_id: 'rice', price_level_id: 'pl_wholesale', price: 0 });
});
afterEach(() => shop.close());

const soap = { product_id: 'soap', quantity: 1 };

test.each([
  ['the selling price', soap, {}, 25, 'pl_retail'],
  ["the customer's level", soap, { customer_id: 'ana' }, 20, 'pl_wholesale'],
  ["the line's own level before the customer's", { ...soap, price_level_id: 'old' }, { customer_id: 'ana' }, 15, 'old'],
  ['an unknown level', { ...soap, price_level_id: 'x' }, {}, 25, 'x'],
  ['a level without a price', { product_id: 'rice', quantity: 2 }, { customer_id: 'ana' }, 50, 'pl_wholesale'],
  ['a pack as it is bought', { ...soap, sell_uom: 'pack' }, {}, 300, 'pl_retail'],
  ['a pack with its own price', { product_id: 'cola', quantity: 1, sell_uom: 'pack' }, {}, 200, 'pl_retail'],
])('a line is priced at %s', async (_name, item, cart, unitPrice, level) => {
  const { data } = await shop.api.post('/pos/quote', { ...cart, items: [item] });
  expect(data.data.items).toMatchObject([{ unit_price: unitPrice, price_level_id: level }]);
});

test('a long cart needs no more queries than a short one', async () => {
  const reads = vi.spyOn(shop.db, 'all');
  const count = async (items: object[]) => {
    reads.mockClear();
    await priceCart(shop.db, readCart({ customer_id: 'ana', items }), false);
    return reads.mock.calls.length;
  };
  const short = await count([soap]);
  const items = ['soap', 'rice', 'cola', 'soap'].map((id) => ({
    product_id: id,
    quantity: 1,
    discount_type_id: 'ten',
  }));
  expect(await count(items)).toBe(short);
});

test('a quote carries every figure in pesos', async () => {
  const items = [
    { ...soap, quantity: '4', discount_type_id: 'senior', discount_id_number: 'SC-1', variant_id: 'v' },
    { product_id: 'rice', quantity: 1, discount_amount: 9000 },
    { product_id: 'cola', quantity: 1.5 },
  ];
  const { data } = await shop.api.post('/pos/quote', { items, discount_type_id: 'ten' });
  expect(data.data).toEqual({
    items: [
      {
        product_id: 'soap',
        variant_id: 'v',
        product_batch_id: null,
        quantity: 4,
        sell_uom: 'base',
        unit_price: 25,
        price_level_id: 'pl_retail',
        is_vat_inclusive: true,
        tax_class: 'vatable',
        vat_rate: 0.12,
        discount_type_id: 'senior',
        discount_amount: 28.57,
        line_total: 71.43,
        vat_stripped: true,
      },
      expect.objectContaining({ discount_type_id: null, discount_amount: 50, line_total: 0, vat_stripped: false }),
      expect.objectContaining({ quantity: 1.5, line_total: 15 }),
    ],
    subtotal: 86.43,
    discount_amount: 8.64,
    total_amount: 77.79,
    tax: { vatable_sales: 12.05, tax_amount: 1.45, vat_exempt_sales: 89.29, zero_rated_sales: 0 },
  });
});

const coded = (status: number, message: string, error_code?: string) => ({
  response: { status, data: { message, ...(error_code && { error_code }) } },
});
const idNeeded = coded(422, 'An ID number is required for Elder.', 'DISCOUNT_ID_REQUIRED');
test.each([
  [{ customer_id: 'x' }, [], refusal('At least one item is required.', 'items')],
  [{ customer_id: 'x', discount_type_id: 'x' }, [{}], refusal('The selected customer is invalid.', 'customer_id')],
  [{ discount_type_id: 'off' }, [{}], coded(422, 'Invalid discount type.')],
  [{}, [soap, { product_id: 'gone' }], refusal('Unknown product gone.', 'items.1.product_id')],
  [
    {},
    [{ ...soap, quantity: 0, sell_uom: 'pack' }],
    refusal('The quantity must be greater than zero.', 'items.0.quantity'),
  ],
  [{}, [{ product_id: 'rice', quantity: 1, sell_uom: 'pack' }], refusal('rice has no pack unit.', 'items.0.sell_uom')],
  [
    {},
    [{ ...soap, price_override: true, unit_price: 9 }],
    coded(
      403,
      'Price override not permitted. You do not have permission to set a custom price.',
      'OVERRIDE_NOT_PERMITTED',
    ),
  ],
  [
    {},
    [{ ...soap, discount_type_id: 'off' }],
    refusal('Unknown or inactive line discount type.', 'items.0.discount_type_id'),
  ],
  [{}, [{ ...soap, discount_type_id: 'senior', discount_id_number: ' ' }], idNeeded],
  [
    { discount_type_id: 'senior' },
    [{ ...soap, quantity: -1 }],
    refusal('The quantity must be greater than zero.', 'items.0.quantity'),
  ],
  [{ discount_type_id: 'senior' }, [soap], idNeeded],
])('the cart %j with %j is refused', async (cart, items, reply) => {
  await expect(shop.api.post('/pos/quote', { ...cart, items })).rejects.toMatchObject(reply);
});

test.each([
  ['a centavo off', { unit_price: 25.01 }, true],
  ['two centavos off', { unit_price: 25.02 }, false],
  ['no price shown', {}, false],
  ['a price that is no number', { unit_price: 'x' }, false],
  ['a custom price', { unit_price: 9, price_override: true }, true],
  ['a discount as computed', { unit_price: 25, discount_type_id: 'ten', discount_amount: 2.5 }, true],
  ['another discount', { unit_price: 25, discount_type_id: 'ten', discount_amount: 2 }, false],
  ['a discount by hand', { unit_price: 25, discount_amount: 7 }, true],
])('%s on the register: accepted %s', async (_name, shown, accepted) => {
  const cart = await priceCart(shop.db, readCart({ items: [{ ...soap, ...shown }] }), true);
  const check = () => assertListedPrices(cart);
  if (accepted) expect(check).not.toThrow();
  else expect(check).toThrow('Line prices do not match the server price list.');
});

test('a custom price must be above zero', async () => {
  const cart = readCart({ items: [{ ...soap, price_override: true, unit_price: 0 }] });
  await expect(priceCart(shop.db, cart, true)).rejects.toMatchObject({ errorCode: 'OVERRIDE_INVALID_PRICE' });
});
