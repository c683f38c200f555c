import { cartActions, type SoldCart } from '@/screens/pos/cart/useCartStore';

import { forgetSentCart } from './sentCart';

const DRAWN_MS = 50;

/**
 * What is recorded leaves the cart, also when a lock has taken its sheet away meanwhile. A screen that is told of it
 * gets the moment to say so before the cart behind it is drawn anew.
 */
export async function recordCart<Recorded>(
  sent: SoldCart,
  write: () => Promise<Recorded>,
  onRecorded?: (recorded: Recorded) => void,
): Promise<Recorded> {
  const recorded = await write();
  forgetSentCart();
  if (onRecorded) {
    onRecorded(recorded);
    await new Promise((resolve) => setTimeout(resolve, DRAWN_MS));
  }
  cartActions.takeOut(sent);
  return recorded;
}
