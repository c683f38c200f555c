import React, { createElement, type ReactElement } from 'react';
import { expect, test, vi } from 'vitest';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { useUnsaved } from '@/kit/form/drafts';
import { NEW_ACCOUNT_SALE } from '@/screens/pos/account/accountSale';
import { cartActions } from '@/screens/pos/cart/useCartStore';
import { catalogProduct } from '@/testing/catalogProduct';
import { guest } from '@/testing/guest';

import { cartNow } from './cartNow';
import { useKeptPayment } from './keptPayment';
import { startPayment } from './payment';

const { renderToString } = await vi.importActual<{ renderToString: (element: ReactElement) => string }>(
  'react-dom/server',
);

/** What a checkout that opens now has from its first moment on. */
function openCheckout<Typed extends object>(start: Typed) {
  const opened: ReturnType<typeof useKeptPayment<Typed>>[] = [];
  const Checkout = () => {
    opened.push(useKeptPayment(cartNow(), start));
    return null;
  };
  renderToString(createElement(Checkout));
  return opened[0];
}

test('what was typed of a payment shows again for the same cart, and for no other', () => {
  // A server would only see how stores begin.
  const stores = vi.spyOn(React, 'useSyncExternalStore').mockImplementation((_subscribe, read) => read());
  useTerminalAuth.setState({ user: guest({ id: 'ana' }) });
  cartActions.clear();
  cartActions.addItem(catalogProduct('rice'));
  openCheckout(NEW_ACCOUNT_SALE)?.set({ payNow: true });
  expect(openCheckout(NEW_ACCOUNT_SALE)?.value).toMatchObject({ payNow: true, amount: null });
  // The cashier removes the customer: the next checkout opens before this one has closed.
  cartActions.setCustomer(null);
  expect(openCheckout(startPayment(10))?.value).toMatchObject({ amount: '10', tenders: [] });
  cartActions.clear();
  useUnsaved.setState({}, true);
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
  stores.mockRestore();
});
