import { afterEach, expect, test } from 'vitest';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { useCartStore } from '@/screens/pos/cart/useCartStore';
import { catalogProduct } from '@/testing/catalogProduct';
import { LOST, refused } from '@/testing/failures';
import { guest } from '@/testing/guest';

import { cartNow } from './cartNow';
import { forgetSentCart, keepWhileSent, unansweredSale } from './sentCart';

afterEach(() => {
  useCartStore.getState().clear();
  forgetSentCart();
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
});

test.each([
  ['after a try without an answer, the session ends', [LOST, refused(401)], 'The last sale was not answered'],
  ['the session had ended before', [refused(401)], undefined],
])('when %s, a changed cart warns of what may have been recorded', async (_case, failures, warning) => {
  useTerminalAuth.setState({ token: 'a token', tenant: 'shop', branchId: 'main', user: guest({ id: 'ana' }) });
  useCartStore.getState().addItem(catalogProduct('soap'));
  const sent = cartNow();
  for (const failure of failures) {
    await expect(keepWhileSent(sent, () => Promise.reject(failure))).rejects.toBe(failure);
  }
  useCartStore.getState().addItem(catalogProduct('rice'));
  expect(unansweredSale()?.title).toBe(warning);
});
