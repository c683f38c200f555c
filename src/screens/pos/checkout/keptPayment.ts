import { useEffect, useEffectEvent } from 'react';

import { discardDraft, useUnsaved } from '@/kit/form/drafts';
import { useDraft } from '@/kit/form/useDraft';
import { useCartStore, type SoldCart } from '@/screens/pos/cart/useCartStore';

const PLACE = '/online payment';
const KEPT = { kept: true };

/** What was typed of a cart's payment. Only a lock keeps it when the checkout closes. */
export function useKeptPayment<Typed extends object>({ key: saleKey }: SoldCart, start: Typed) {
  return useDraft(PLACE, { ...start, saleKey }, KEPT);
}

/** Opens a checkout again that a lock has closed, if its cart is still the same. */
export function useReopenedPayment(open: () => void): void {
  const openAgain = useEffectEvent(() => {
    const kept: { saleKey?: string } | undefined = useUnsaved.getState()[PLACE]?.draft;
    if (!kept) return;
    if (kept.saleKey === useCartStore.getState().saleKey) open();
    else discardDraft(PLACE);
  });
  useEffect(() => openAgain(), []);
}
