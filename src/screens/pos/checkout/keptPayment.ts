import { useEffect, useEffectEvent } from 'react';

import { discardDraft, useUnsaved } from '@/kit/form/drafts';
import { useDraft } from '@/kit/form/useDraft';
import { useCartStore, type SoldCart } from '@/screens/pos/cart/useCartStore';

const PLACE = '/online payment';
const KEPT = { kept: true };

/** Of one cart: the next checkout may open before the last one has closed. */
function placeOf(saleKey: string | null): string {
  return `${PLACE} ${saleKey}`;
}

/** What was typed of a cart's payment. Only a lock keeps it when the checkout closes. */
export function useKeptPayment<Typed extends object>({ key }: SoldCart, start: Typed) {
  return useDraft(placeOf(key), start, KEPT);
}

/** Opens a checkout again that a lock has closed, if its cart is still the same. */
export function useReopenedPayment(open: () => void): void {
  const openAgain = useEffectEvent(() => {
    const place = placeOf(useCartStore.getState().saleKey);
    for (const key of Object.keys(useUnsaved.getState())) {
      if (key === place) open();
      else if (key.startsWith(PLACE)) discardDraft(key);
    }
  });
  useEffect(() => openAgain(), []);
}
