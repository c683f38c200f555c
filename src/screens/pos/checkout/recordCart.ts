import { apiErrorStatus } from '@/client/http/errors';
import { cartActions, type SoldCart } from '@/screens/pos/cart/useCartStore';

import { forgetSentCart, keepSentCart } from './sentCart';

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
  keepSentCart(sent);
  const recorded = await write().catch((error: unknown) => {
    if (isRefused(error)) forgetSentCart();
    throw error;
  });
  forgetSentCart();
  if (onRecorded) {
    onRecorded(recorded);
    await new Promise((resolve) => setTimeout(resolve, DRAWN_MS));
  }
  cartActions.takeOut(sent);
  return recorded;
}

/** Surely not recorded, neither now nor by a request that is still on its way. */
function isRefused(error: unknown): boolean {
  const status = apiErrorStatus(error);
  return status !== undefined && status < 500 && status !== 409;
}
