import { expect, onTestFinished, test } from 'vitest';

import { confirmReceipt, createReceipt, fetchReceipt, updateReceipt } from '@/client/inventory/goodsReceipts';
import { newPrices, priceRows } from '@/client/inventory/receiptPrices';
import { fetchPriceLevels } from '@/client/products/priceLevels';
import { fetchProduct } from '@/client/products/products';
import { openShop } from '@/testing/shop';

import { newLine } from './entry/EntryLine';
import { blankEntry, entryOf } from './entry/ReceiptEntry';

const NOTHING = {};

test.each([
  ['another level’s price, and a selling price that was raised since', [{ pl_wholesale: '46' }], 55, [55, 46]],
  ['two lots, each with another new price', [{ pl_retail: '55' }, { pl_wholesale: '46' }], null, [55, 46]],
  ['a lot after the one with the new price', [{ pl_retail: '55', pl_wholesale: '46' }, NOTHING], null, [55, 46]],
  ['a selling price that was typed, whatever it is by then', [{ pl_retail: '52' }], 55, [52, 45]],
  ['a selling price that was typed, and given to the product since', [{ pl_retail: '55.00' }], 55, [55, 45]],
  ['the old price, typed again', [{ pl_retail: '50' }], 55, [55, 45]],
])('a delivery sets only the prices that somebody changed: %s', async (_, typed, raisedTo, [retail, wholesale]) => {
  const shop = await openShop();
  onTestFinished(() => shop.close());
  const sold = { name: 'Syrup', type: 'physical', is_trackable: true, selling_price: 50, cost_price: 40 };
  const prices = [{ price_level_id: 'pl_wholesale', price: 45 }];
  const { data: made } = await shop.api.post<{ id: string }>('/products', { ...sold, price_levels: prices });
  const levels = await fetchPriceLevels();
  const product = await fetchProduct(made.id);
  const lines = typed.map((changes) => {
    const line = newLine(product);
    const shown = Object.fromEntries(priceRows(line, levels).map(({ key, val }) => [key, val]));
    return { ...line, price: newPrices(priceRows({ ...line, price: { ...shown, ...changes } }, levels), null) };
  });
  const { id } = await createReceipt({ ...blankEntry().d, lines }, 'new', levels);
  if (raisedTo !== null) await shop.api.put(`/products/${made.id}`, { selling_price: raisedTo });
  const draft = entryOf(await fetchReceipt(id));
  await updateReceipt(id, { ...draft.d, notes: 'One is torn', lines: draft.lines }, levels);
  expect((await fetchReceipt(id)).lines.map(({ price }) => price)).toEqual(draft.lines.map(({ price }) => price));
  await confirmReceipt(id);
  expect(await fetchProduct(made.id)).toMatchObject({
    sellingPrice: retail,
    tiers: [{ price: retail }, { price: wholesale }],
  });
});
