import { keepWorkNow } from '@/client/session/keptWork';
import { cartActions, useCartStore, type SoldCart } from '@/screens/pos/cart/useCartStore';

/** Fixed for as long as a checkout is open, because a late answer may empty the cart under it. */
export function cartNow(): SoldCart {
  const key = cartActions.ensureSaleKey();
  // Should the app end after the sale, it finds out by the key that this cart is sold.
  void keepWorkNow();
  const { lines, discount, customer, walkInName } = useCartStore.getState();
  return { lines, discount, customer, walkInName, key };
}
