import { expect, onTestFinished, test } from 'vitest';

import { createReceipt, fetchReceipt, fetchReceipts } from '@/client/inventory/goodsReceipts';
import { goodsIn } from '@/client/inventory/receiptChanges';
import { fetchProducts } from '@/client/products/products';
import { peso } from '@/rules/fmt';
import { newId } from '@/rules/newId';
import { dice } from '@/testing/dice';
import { addProduct } from '@/testing/rows';
import { openShop } from '@/testing/shop';

import { newLine, typedCost, withOtherUnit, type EntryLine } from './entry/EntryLine';
import { blankEntry, entryOf } from './entry/ReceiptEntry';
import { draftTotal, lineCost } from './receiptRules';
import { receiptTotal } from './receiptTexts';

/** What a delivery reads, line by line and in total. */
const shown = (lines: readonly EntryLine[]) => [...lines.map(lineCost), draftTotal({ lines })].map(peso);

test('a delivery of grams, pieces and packs reads the same before and after it is saved', async () => {
  const shop = await openShop();
  onTestFinished(() => shop.close());
  // The cost of a gram is less than a centavo or two, and all stock is valued by it.
  await addProduct(shop.db, 'pepper', {
    base_unit: 'g',
    cost_price: 2,
    purchase_pack_unit: 'kg',
    purchase_pack_size: 1000,
  });
  await addProduct(shop.db, 'nail', { cost_price: 113, purchase_pack_unit: 'box', purchase_pack_size: 24 });
  await addProduct(shop.db, 'rice', {
    base_unit: 'kg',
    cost_price: 4015,
    purchase_pack_unit: 'sack',
    purchase_pack_size: 25,
  });
  const products = (await fetchProducts({})).rows;
  expect(products).toHaveLength(3);

  const roll = dice(20_261_225);
  for (let delivery = 0; delivery < 300; delivery += 1) {
    const lines = Array.from({ length: 1 + roll(8) }, (_, index) => {
      const product = products[roll(products.length)]!;
      const thousandths = 1 + roll(roll(2) === 0 ? 5000 : 5_000_000);
      const line = { ...newLine(product), uid: String(index), qty: thousandths / 1000 };
      const received = roll(2) === 0 ? withOtherUnit(line) : line;
      const centavos = roll(roll(2) === 0 ? 20 : 200_000);
      const entered = roll(3) === 0 ? received : { ...received, ...typedCost((centavos / 100).toFixed(2)) };
      const exact = Math.round(entered.unitCost * 100) * thousandths;
      expect(Math.abs(Math.round(lineCost(entered) * 100) * 1000 - exact)).toBeLessThanOrEqual(500);
      return entered;
    });
    const { id } = await createReceipt({ ...blankEntry().d, lines }, newId());
    const receipt = await fetchReceipt(id);
    expect(
      [...receipt.lines.map(({ lineTotal }) => lineTotal), receiptTotal(receipt), receipt.total].map(peso),
    ).toEqual([...shown(lines), peso(draftTotal({ lines }))]);
    expect(shown(entryOf(receipt).lines)).toEqual(shown(lines));
    // Otherwise, their own lines would look to people as if somebody had changed them.
    expect(receipt.lines.map(goodsIn)).toEqual(lines.map(goodsIn));
  }
  expect((await fetchReceipts({})).counts?.draft).toBe(300);
});
