import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { addOrder, addSale, addSaleLine } from '@/testing/documents';
import { addCustomer } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { openWindow } from './dayRange';
import { salesSummary, salesTotalsByDay, salesTotalsByMethod, voidedCountForRange } from './saleFigures';
import { biggestSale, getSale, listSales } from './saleList';

const MONDAY = '2026-03-02T04:00:00.000Z';
const TUESDAY = '2026-03-03T04:00:00.000Z';
const WEDNESDAY = '2026-03-04T04:00:00.000Z';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: WEDNESDAY });
  await addCustomer(shop.db, 'Ana');
  await addSale(shop.db, 'on account', MONDAY, 5000, { customer_id: 'Ana', amount_charged_to_account: 1 });
  await pay('on account', 'card', 4999);
  await addSale(shop.db, 'by card', TUESDAY, 9000);
  await pay('by card', 'cash', 4000);
  await pay('by card', 'card', 5000);
  await addSale(shop.db, 'by cheque', '2026-03-03T05:00:00.000Z', 2000);
  await pay('by cheque', 'check', 2000);
  await addSale(shop.db, 'for nothing', WEDNESDAY, 0);
  await addSale(shop.db, 'void', WEDNESDAY, 99_000, { status: 'voided' });
  await pay('void', 'card', 99_000);
  await addSaleLine(shop.db, 'by card', 'Soap', 2, 4000);
  await addSaleLine(shop.db, 'by card', 'Rice', 1.5, 5000);
});
afterEach(() => shop.close());

async function pay(sale: string, method: string, amount: number) {
  const id = `${sale} ${method}`;
  await insertRow(shop.db, 'pos_payments', { id, transaction_id: sale, method, amount, created_at: MONDAY });
}

test.each([
  [{}, ['for nothing', 'by cheque', 'by card', 'on account']],
  [{ includeVoided: true, limit: 2 }, ['void', 'for nothing']],
  [{ includeVoided: true, voidedOnly: true }, ['void']],
  [{ from: TUESDAY, to: WEDNESDAY }, ['by cheque', 'by card']],
  [{ query: ' ana ' }, ['on account']],
  [{ query: 'rice' }, ['by card']],
  [{ query: 'by' }, ['by cheque', 'by card']],
  [{ sort: 'biggest', limit: 2, offset: 1 }, ['on account', 'by cheque']],
  [{ sort: 'method' }, ['by card', 'by cheque', 'for nothing', 'on account']],
  // Of the two latest sales, none was paid by card.
  [{ method: 'card', limit: 2 }, []],
  [{ method: 'card', includeVoided: true }, ['by card']],
] as const)('the sales with %j', async (choice, sales) => {
  expect((await listSales(shop.db, choice)).map(({ id }) => id)).toEqual(sales);
});

test('a sale has its lines and payments', async () => {
  await shop.db.run(
    `UPDATE pos_transaction_items SET vat_stripped = 1,
      discount_type_id = (SELECT id FROM discount_types WHERE code = 'SC')
    WHERE product_id = 'Soap'`,
  );
  expect(await getSale(shop.db, 'by card')).toMatchObject({
    header: { totalAmount: 9000, method: 'card', itemSummary: 'Soap, Rice', itemCount: 3.5, lineCount: 2 },
    items: [
      { productName: 'Soap', quantity: 2, lineTotal: 4000, vatStripped: true, discountLabel: 'SC' },
      { productName: 'Rice', quantity: 1.5, lineTotal: 5000, vatStripped: false, discountLabel: null },
    ],
    payments: [
      { method: 'cash', amount: 4000, referenceNo: null },
      { method: 'card', amount: 5000, referenceNo: null },
    ],
  });
  expect(await getSale(shop.db, 'gone')).toBeNull();
});

test('sales add up by method and by day, largest first', async () => {
  expect(await salesTotalsByMethod(shop.db)).toEqual([
    { method: 'card', total: 9000, count: 1 },
    { method: 'utang', total: 5000, count: 1 },
    { method: 'cash', total: 2000, count: 2 },
  ]);
  expect(await salesTotalsByDay(shop.db)).toEqual([
    { day: '2026-03-03', total: 11_000, count: 2 },
    { day: '2026-03-02', total: 5000, count: 1 },
    { day: '2026-03-04', total: 0, count: 1 },
  ]);
  expect(await biggestSale(shop.db)).toEqual({ firstItem: 'Soap', transactedAt: TUESDAY, totalAmount: 9000 });
  expect(await biggestSale(shop.db, openWindow({ to: MONDAY }))).toBeNull();
  const voided = [openWindow(), openWindow({ to: WEDNESDAY })].map((window) => voidedCountForRange(shop.db, window));
  expect(await Promise.all(voided)).toEqual([1, 0]);
});

test('a summary tells what was sold, how it was paid and what came back', async () => {
  const sale = { discount_amount: 1200, vatable_sales: 10_000, tax_amount: 1200, cash_tendered: 15_000 };
  await addSale(shop.db, 'SI-1', '2026-03-05T04:00:00.000Z', 11_200, { ...sale, change_given: 3800 });
  const back = { created_at: '2026-03-05T04:00:00.000Z', reason: 'damaged' };
  const posReturn = { sale_id: 'by card', refund_method: 'credit_note', refund_amount: 300 };
  await insertRow(shop.db, 'pos_returns', { id: 'return', ...posReturn, ...back });
  await addOrder(shop.db, 'order', MONDAY, 0);
  const orderReturn = { order_id: 'order', customer_id: 'Ana', credit_action: 'adjust_order', amount: 40, ...back };
  for (const status of ['completed', 'pending']) {
    await insertRow(shop.db, 'order_returns', { id: status, status, ...orderReturn });
  }
  expect(await salesSummary(shop.db, openWindow({ from: '2026-03-05T00:00:00.000Z' }))).toEqual({
    transactionCount: 1,
    netSales: 11_200,
    grossSales: 12_400,
    discountTotal: 1200,
    vatableSales: 10_000,
    vatAmount: 1200,
    vatExemptSales: 0,
    zeroRatedSales: 0,
    cashCollected: 11_200,
    chargedToAccount: 0,
    returnsTotal: 340,
  });
});
