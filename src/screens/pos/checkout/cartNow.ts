import { keepWorkNow } from '@/client/session/keptWork';
import { cartActions, useCartStore, type SoldCart } from '@/screens/pos/cart/useCartStore';

/** By then the checkout shows its prices: nothing may hold them up. */
const PRICED_MS = 300;

/** Fixed for as long as a checkout is open, because a late answer may empty the cart under it. */
export function cartNow(): SoldCart {
  const key = cartActions.ensureSaleKey();
  // Should the app end right after the sale, it finds out by the key that this cart is sold.
  setTimeout(() => void keepWorkNow(), PRICED_MS);
  const { lines, discount, customer, walkInName } = useCartStore.getState();
  return { lines, discount, customer, walkInName, key };
}
