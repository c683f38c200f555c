import { cartActions, useCartStore, type SoldCart } from '@/screens/pos/cart/useCartStore';

/** For as long as a checkout is open: an answer that comes late may empty the cart under it. */
export function cartNow(): SoldCart {
  const key = cartActions.ensureSaleKey();
  const { lines, discount, customer, walkInName } = useCartStore.getState();
  return { lines, discount, customer, walkInName, key };
}
