import { cartActions, noteSold, type SoldCart } from '@/screens/pos/cart/useCartStore';

import { forgetSentCart, here } from './sentCart';

const DRAWN_MS = 50;

/**
 * Recorded items leave the cart, even if a lock has closed the sheet in the meantime. The screen gets the chance to
 * show the result before the cart behind it is redrawn.
 */
export async function recordCart<Recorded>(
  sent: SoldCart,
  write: () => Promise<Recorded>,
  onRecorded?: (recorded: Recorded) => void,
): Promise<Recorded> {
  const place = here();
  const recorded = await write();
  noteSold(sent.key);
  forgetSentCart(place);
  if (onRecorded) {
    onRecorded(recorded);
    await new Promise((resolve) => setTimeout(resolve, DRAWN_MS));
  }
  cartActions.takeOut(sent);
  return recorded;
}
