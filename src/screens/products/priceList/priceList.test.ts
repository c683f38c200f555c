import { afterEach, beforeEach, expect, test } from 'vitest';

import { mapPriceLevel } from '@/client/products/priceLevels';
import { fetchAllProducts, mapProduct } from '@/client/products/products';
import { insertRow } from '@/devicedb/rows';
import { openShop, type Shop } from '@/testing/shop';

import { priceListCsv } from './priceList';
import { priceListHtml } from './priceListHtml';

const LEVELS = [
  mapPriceLevel({ id: 'retail', name: 'Retail', is_default: true }),
  mapPriceLevel({ id: 'dealer', name: 'Dealer, north', code: 'DLR' }),
];
const tier = (price_level_id: string, price: number) => ({ price_level_id, price });
const SHIRT = mapProduct({
  name: 'Shirt "Uno" <b>',
  sku: 'S',
  selling_price: 5,
  price_levels_data: [tier('dealer', 1234.5)],
  variants: [
    { id: 1, name: 'Red', sku: 'S-R', selling_price: 6 },
    { id: 2, name: 'Blue', selling_price: 7 },
  ],
});
const SOAP = mapProduct({ name: 'Soap', selling_price: 5, price_levels_data: [tier('retail', 5)] });

test('a variant has a line of its own, and a level without a price stays empty', () => {
  expect(priceListCsv([SHIRT, SOAP], LEVELS).split('\n')).toEqual([
    '\uFEFFSKU,Product Name,Variant,Category,Selling Price,Retail,DLR',
    'S,"Shirt ""Uno"" <b>",,,,,1234.50',
    'S-R,"Shirt ""Uno"" <b>",Red,,6.00,,',
    ',"Shirt ""Uno"" <b>",Blue,,7.00,,',
    ',Soap,,,5.00,5.00,',
  ]);
});

test('the printed list only shows the chosen prices', () => {
  const dealer = priceListHtml([SHIRT, SOAP], { levels: LEVELS.slice(1), includeSellingPrice: false });
  expect(dealer).toContain('Shirt &quot;Uno&quot; &lt;b&gt;');
  expect(dealer).toContain('2 products');
  expect(dealer).toContain('₱1,234.50');
  expect(dealer).not.toContain('₱5.00');
  expect(priceListHtml([SOAP], { levels: [], includeSellingPrice: true })).toContain('₱5.00');
});

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

test('a list of 1,234 products has 1,235 lines', async () => {
  const at = new Date().toISOString();
  await shop.db.transaction(async (tx) => {
    for (let n = 0; n < 1234; n += 1) {
      await insertRow(tx, 'products', { id: `p${n}`, name: `Product ${n}`, created_at: at, updated_at: at });
    }
  });
  const products = await fetchAllProducts('', '');
  expect(new Set(products.map(({ id }) => id)).size).toBe(1234);
  expect(priceListCsv(products, LEVELS).split('\n')).toHaveLength(1235);
});
