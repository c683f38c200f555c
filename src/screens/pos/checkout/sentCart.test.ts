import { afterEach, expect, onTestFinished, test } from 'vitest';

import { api } from '@/client/http/api';
import { ownName } from '@/client/session/keptWork';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { setActiveMode } from '@/rules/activeMode';
import { useCartStore } from '@/screens/pos/cart/useCartStore';
import { catalogProduct } from '@/testing/catalogProduct';
import { LOST, refused } from '@/testing/failures';
import { guest } from '@/testing/guest';

import { cartNow } from './cartNow';
import { recordCart } from './recordCart';
import { bringBackSentCart, forgetSentCart, keepWhileSent, tryOfOrder, unansweredSale } from './sentCart';

afterEach(() => {
  useCartStore.getState().clear();
  forgetSentCart();
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
  setActiveMode(null);
});

function signIn(id = 'ana'): void {
  useTerminalAuth.setState({ token: 'a token', tenant: 'shop', branchId: 'main', user: guest({ id }) });
}

test.each([
  ['after a try without an answer, the session ends', [LOST, refused(401)], 'The last sale was not answered'],
  ['the session had ended before', [refused(401)], undefined],
])('when %s, a changed cart warns of what may have been recorded', async (_case, failures, warning) => {
  signIn();
  useCartStore.getState().addItem(catalogProduct('soap'));
  const sent = cartNow();
  for (const failure of failures) {
    await expect(keepWhileSent(sent, () => Promise.reject(failure))).rejects.toBe(failure);
  }
  useCartStore.getState().addItem(catalogProduct('rice'));
  expect(unansweredSale()?.title).toBe(warning);
});

test('past midnight, an order without an answer is sent again as it was', async () => {
  signIn();
  useCartStore.getState().addItem(catalogProduct('soap'));
  const sent = cartNow();
  const order = { orderDate: '2026-03-02', notes: 'For the party' };
  await expect(keepWhileSent({ ...sent, order }, () => Promise.reject(LOST))).rejects.toBe(LOST);
  expect(await tryOfOrder(sent.key, { ...order, orderDate: '2026-03-03' })).toEqual({ key: sent.key, order });
});

test('what is added while the app finds out that its cart was sold stays', async () => {
  signIn();
  setActiveMode('offline');
  const { adapter } = api.defaults;
  onTestFinished(() => {
    api.defaults.adapter = adapter;
  });
  api.defaults.adapter = async (config) => ({ data: {}, status: 201, statusText: '', headers: {}, config });
  const { addItem } = useCartStore.getState();
  addItem(catalogProduct('soap'));
  cartNow();
  const found = bringBackSentCart();
  addItem(catalogProduct('rice'));
  await found;
  expect(useCartStore.getState().lines.map(({ productId }) => productId)).toEqual(['rice']);
});

test('a late answer to one cashier leaves the next one the warning of their own sale', async () => {
  const { addItem, setShop } = useCartStore.getState();
  const takeOver = (id: string) => {
    signIn(id);
    setShop(ownName('main'));
  };
  takeOver('ben');
  addItem(catalogProduct('soap'));
  await expect(keepWhileSent(cartNow(), () => Promise.reject(LOST))).rejects.toBe(LOST);
  takeOver('ana');
  addItem(catalogProduct('rice'));
  await recordCart(cartNow(), async () => takeOver('ben'));
  addItem(catalogProduct('rice'));
  expect(unansweredSale()?.title).toBe('The last sale was not answered');
});
