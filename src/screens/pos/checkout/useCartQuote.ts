import { useEffect, useEffectEvent, useState } from 'react';

import { useWrite } from '@/client/cache/useWrite';
import { apiErrorMessage, isNetworkError } from '@/client/http/errors';
import { quoteCart } from '@/client/register/sales';
import { withNames } from '@/client/register/withNames';
import { notify } from '@/platform/notices';
import type { PosQuote } from '@/rules/records/PosQuote';
import type { SoldCart } from '@/screens/pos/cart/useCartStore';

import { quoteRequest } from './saleRequest';

interface Pricing {
  /** The title of a refusal. */
  failure: string;
  onPriced?: (quote: PosQuote) => void;
  /** Without a price, nothing can be paid. */
  onClose: () => void;
}

/** By then, the app is checking the connection. */
const AGAIN_MS = 4000;

/**
 * Asks a second time if there is no answer: the connection may have come back without it. That is safe, because pricing
 * changes nothing.
 */
async function quoteSoon(cart: object): Promise<PosQuote> {
  const first = quoteCart(cart).catch((error: unknown) => {
    if (isNetworkError(error)) return new Promise<never>(() => {});
    throw error;
  });
  const quote = await Promise.race([first, new Promise<null>((resolve) => setTimeout(resolve, AGAIN_MS, null))]);
  return quote ?? Promise.race([first, quoteCart(cart)]);
}

/** Prices a cart when its checkout opens, and again whenever `priceAgain` is called. */
export function useCartQuote({ lines, discount, customer }: SoldCart, { failure, onPriced, onClose }: Pricing) {
  const [quote, setQuote] = useState<PosQuote | null>(null);
  const pricing = useWrite(quoteSoon, [], null);
  const price = () =>
    pricing.mutate(quoteRequest(lines, discount, customer), {
      onSuccess: (priced) => {
        setQuote(priced);
        onPriced?.(priced);
      },
      onError: (error) => {
        notify('error', failure, refusalOf(error, lines));
        onClose();
      },
    });
  const priceAtOpening = useEffectEvent(price);
  useEffect(() => priceAtOpening(), []);
  const priceAgain = () => {
    setQuote(null);
    price();
  };
  return { quote, priceAgain };
}

/** Tells what to remove from the cart. */
export function refusalOf(error: unknown, lines: SoldCart['lines']): string {
  return withNames(
    apiErrorMessage(error),
    new Map(lines.map(({ productId, productName }) => [productId, productName])),
  );
}
