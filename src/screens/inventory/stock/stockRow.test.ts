import { expect, test } from 'vitest';

import { mapStockRow } from '@/client/inventory/stockLevels';

import { stockRow } from './stockRow';

test.each([
  [{ qty_on_hand: -2 }, { value: '-2', valueTone: 'danger', pill: 'Negative', meta: '' }],
  [
    { qty_on_hand: 0, qty_reserved: 5 },
    { value: '0', pill: 'Out', meta: '5 reserved' },
  ],
  [
    { qty_on_hand: 3.5, is_low: true },
    { value: '3.50', tone: 'warning', pill: 'Low' },
  ],
  [
    { qty_on_hand: 72, product: { barcode: '480' }, warehouse: { name: 'Main' } },
    { tone: 'brand', meta: '480 · Main' },
  ],
])('%j is drawn as %j', (wire, row) => {
  expect(stockRow(mapStockRow(wire))).toMatchObject(row);
});
