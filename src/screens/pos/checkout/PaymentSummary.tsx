import { fmt } from '@/rules/fmt';
import type { PosQuote } from '@/rules/PosQuote';
import type { CartDiscount, CartLine } from '@/screens/pos/cart/CartLine';

import { checkoutItems } from './checkoutItems';
import { DueCard } from './DueCard';
import { SumRow } from './SumRow';

interface PaymentSummaryProps {
  quote: PosQuote;
  lines: readonly CartLine[];
  discount: CartDiscount;
}

/** What is due for the cart, by the quote alone. */
export function PaymentSummary({ quote, lines, discount: { type } }: PaymentSummaryProps) {
  return (
    <DueCard
      label="AMOUNT DUE"
      total={quote.total_amount}
      pricing="Retail pricing"
      items={checkoutItems(lines, quote.items)}
      rows={
        quote.discount_amount > 0 && (
          <>
            <SumRow label="Subtotal" value={fmt.money(quote.subtotal)} />
            <SumRow
              label={type?.code ? `Discount (${type.code})` : 'Discount'}
              value={`−${fmt.money(quote.discount_amount)}`}
              tone="success"
            />
          </>
        )
      }
    />
  );
}
