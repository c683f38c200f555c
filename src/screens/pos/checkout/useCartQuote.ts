import { useEffect, useEffectEvent, useState } from 'react';

import { useWrite } from '@/client/cache/useWrite';
import { apiErrorMessage, isAnswer } from '@/client/http/errors';
import { quoteCart } from '@/client/register/sales';
import { withNames } from '@/client/register/withNames';
import { notify } from '@/platform/notices';
import type { PosQuote } from '@/rules/records/PosQuote';
import { cartTotals } from '@/screens/pos/cart/cartMath';
import { grownDiscounts, type GrownDiscount } from '@/screens/pos/cart/grownDiscounts';
import { cartActions, type SoldCart } from '@/screens/pos/cart/useCartStore';

import { quoteRequest } from './saleRequest';
import { tellWithDropped } from './tellDropped';

interface Pricing {
  /** The title of a refusal. */
  failure: string;
  /** Without a price, nothing can be paid. */
  onClose: () => void;
  /** At the backend's prices, these discounts take off more than a manager has approved. */
  onGrown: (discounts: readonly GrownDiscount[]) => void;
}

/** By then, the app is checking the connection. */
const AGAIN_MS = 4000;

/**
 * Asks a second time if there is no answer: the connection may have come back without it. That is safe, because pricing
 * changes nothing.
 */
async function quoteSoon(cart: object): Promise<PosQuote> {
  const first = quoteCart(cart).catch((error: unknown) => {
    if (isAnswer(error)) throw error;
    return new Promise<never>(() => {});
  });
  const quote = await Promise.race([first, new Promise<null>((resolve) => setTimeout(resolve, AGAIN_MS, null))]);
  return quote ?? Promise.race([first, quoteCart(cart)]);
}

/** Prices a cart when its checkout opens, and again whenever `priceAgain` is called. */
export function useCartQuote({ lines, discount, customer }: SoldCart, { failure, onClose, onGrown }: Pricing) {
  const [quote, setQuote] = useState<PosQuote | null>(null);
  const [hasNewPrices, setNewPrices] = useState(false);
  const tellOfNewPrices = (before = '') => {
    setNewPrices(true);
    tellWithDropped('info', 'Prices changed', 'The cart was re-priced — please confirm the new total.', before);
  };
  const pricing = useWrite(quoteSoon, [], null);
  const price = (toldTotal?: number) =>
    pricing.mutate(quoteRequest(lines, discount, customer), {
      onSuccess: (priced) => {
        setQuote(priced);
        cartActions.setPrices(lines, priced.items);
        if (toldTotal !== undefined && toldTotal !== priced.total_amount) tellOfNewPrices();
        const grown = grownDiscounts({ lines, discount }, priced);
        if (grown.length > 0) onGrown(grown);
      },
      onError: (error) => {
        notify('error', failure, refusalOf(error, lines));
        onClose();
      },
    });
  // The button that opened the checkout said what the cart costs.
  const priceAtOpening = useEffectEvent(() => price(cartTotals(lines, discount).total));
  useEffect(() => priceAtOpening(), []);
  /** The backend has refused the prices of the quote, and what was entered `before` is dropped. */
  const priceAgain = (before: string) => {
    tellOfNewPrices(before);
    setQuote(null);
    price();
  };
  return { quote, hasNewPrices, priceAgain };
}

/** Tells what to remove from the cart. */
export function refusalOf(error: unknown, lines: SoldCart['lines']): string {
  return withNames(
    apiErrorMessage(error),
    new Map(lines.map(({ productId, productName }) => [productId, productName])),
  );
}
