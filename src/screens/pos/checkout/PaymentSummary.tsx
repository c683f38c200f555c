import type { PropsWithChildren } from 'react';

import { fmt } from '@/rules/fmt';
import type { CartDiscount, CartLine } from '@/screens/pos/cart/CartLine';
import { round2 } from '@/screens/pos/cart/cartMath';

import { checkoutItems } from './checkoutItems';
import { DueCard } from './DueCard';
import type { CartPrices } from './saleRequest';
import { SumRow } from '@/kit/display/SumRow';

interface PaymentSummaryProps extends PropsWithChildren {
  quote: CartPrices;
  lines: readonly CartLine[];
  discount: CartDiscount;
  label?: string;
  /** The price level. */
  pricing?: string;
  /** Shown even if there is no discount. */
  withSubtotal?: boolean;
  /** Amounts on top of the quote. The children explain them. */
  added?: number;
}

/** The amount due for the cart, from the quote alone. */
export function PaymentSummary({
  quote,
  lines,
  discount: { type },
  label = 'AMOUNT DUE',
  pricing = 'Retail pricing',
  withSubtotal = false,
  added = 0,
  children,
}: PaymentSummaryProps) {
  const offItems = round2(quote.items.reduce((sum, item) => sum + item.discount_amount, 0));
  const offSale = quote.discount_amount;
  return (
    <DueCard
      label={label}
      total={round2(quote.total_amount + added)}
      pricing={pricing}
      items={checkoutItems(lines, quote.items)}
      rows={
        (withSubtotal || offItems > 0 || offSale > 0) && (
          <>
            {offItems > 0 && <SumRow label="Item discounts" value={`−${fmt.money(offItems)}`} tone="success" />}
            {(withSubtotal || offSale > 0) && <SumRow label="Subtotal" value={fmt.money(quote.subtotal)} />}
            {offSale > 0 && (
              <SumRow
                label={type?.code ? `Discount (${type.code})` : 'Discount'}
                value={`−${fmt.money(offSale)}`}
                tone="success"
              />
            )}
            {children}
          </>
        )
      }
    />
  );
}
