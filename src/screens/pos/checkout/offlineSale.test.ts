import { expect, test, vi } from 'vitest';

import { listQueuedSales } from '@/client/register/offlineSales';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { buildReceipt } from '@/printing/buildReceipt';
import { posReceiptHtml } from '@/printing/posReceiptHtml';
import type { DiscountTypeRecord } from '@/rules/records/DiscountTypeRecord';
import { NO_DISCOUNT, useCartStore } from '@/screens/pos/cart/useCartStore';
import { catalogProduct } from '@/testing/catalogProduct';
import { readable } from '@/testing/fakePrinter';
import { guest } from '@/testing/guest';

import { buildOfflinePayload, offlineReceiptView } from './offlineSale';
import { queueSale } from './queueSale';

const NOW = '2026-03-02T01:00:00.000Z';

const SENIOR: DiscountTypeRecord = {
  id: 'sc',
  name: 'Senior Citizen',
  code: 'SC',
  type: 'percentage',
  value: '20',
  requires_vat_exemption: true,
  requires_id: true,
  requires_approval: false,
  is_active: true,
  id_label: null,
  id_placeholder: null,
  sort_order: 1,
};

const goods = (name: string, price: number) => catalogProduct(name, { price, tax_rate: { id: 'vat', rate: 12 } });

function sell(cashReceived: number) {
  const { lines, discount, customer, walkInName } = useCartStore.getState();
  const cart = { lines, discount, customer, walkInName, key: 'k' };
  return {
    ...cart,
    sessionId: 's',
    openedAt: NOW,
    snapshotId: '7',
    cashMethod: { id: 'm', name: 'Cash' },
    cashReceived,
  };
}

test('each line is rounded by itself, as the server does it', () => {
  const cart = useCartStore.getState();
  cart.clear();
  for (const id of ['Pork', 'Beef', 'Fish', 'Veal']) cart.addItem(goods(id, 85.5));
  for (const { uid } of useCartStore.getState().lines) cart.setQty(uid, 0.75);
  expect(buildOfflinePayload(sell(300), NOW)).toMatchObject({
    total: 256.52,
    payload: { offline: true, price_snapshot_id: '7', payments: [{ payment_method_id: 'm', amount: 300 }] },
  });
  // Half a centavo short counts as paid.
  expect(buildOfflinePayload(sell(256.515), NOW).payload.payments[0]?.amount).toBe(256.52);
});

test('a receipt made offline names the buyer and the card that allowed the discount', () => {
  const cart = useCartStore.getState();
  cart.clear();
  cart.addItem(goods('Rice', 112));
  cart.setWalkInName(' Lolo Ben ');
  cart.setTransactionDiscount({ ...NO_DISCOUNT, type: SENIOR, idNumber: 'SC-77' });
  const receipt = offlineReceiptView('OFF-000001', sell(100), NOW);
  expect(receipt).toMatchObject({ subtotal: 112, discount_amount: 32, total_amount: 80, change_given: 20 });
  const header = { companyName: null, branchName: null, cashierName: null };
  for (const paper of [readable(buildReceipt(receipt, null, null)), posReceiptHtml(receipt, header)]) {
    for (const text of ['OFF-000001', 'Lolo Ben', 'ID No: SC-77', '20.00']) expect(paper).toContain(text);
  }
});

test('when the clock has fallen back by years, a sale is as old as its shift', async () => {
  useTerminalAuth.setState({ token: 'a token', tenant: 'shop', branchId: 'main', user: guest() });
  useCartStore.getState().clear();
  useCartStore.getState().addItem(goods('Rice', 112));
  vi.setSystemTime('2020-01-01T00:00:00Z');
  expect(await queueSale(sell(112))).toMatchObject({ transacted_at: NOW });
  expect(await listQueuedSales()).toMatchObject([{ createdAtUtc: NOW, payloadJson: expect.stringContaining(NOW) }]);
  vi.useRealTimers();
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
});
