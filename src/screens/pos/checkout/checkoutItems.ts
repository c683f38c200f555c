import type { PosQuoteItem } from '@/rules/records/PosQuote';
import { peso } from '@/rules/fmt';
import type { CartLine } from '@/screens/pos/cart/CartLine';
import { grossTotal } from '@/screens/pos/cart/cartMath';

export interface CheckoutItem {
  name: string;
  /** "3 pc × ₱12.50" */
  qty: string;
  /** Before discounts. */
  line: number;
}

/** The cart at the prices of its quote. */
export function checkoutItems(
  lines: readonly CartLine[],
  quoted: readonly Pick<PosQuoteItem, 'unit_price'>[] = [],
): CheckoutItem[] {
  return lines.map((line, index) => {
    const price = quoted[index]?.unit_price ?? line.unitPrice;
    const unit = (line.sellUom === 'pack' ? line.packUnit : line.baseUnit) ?? 'pc';
    return {
      name: [line.productName, line.variantName].filter(Boolean).join(' · '),
      qty: `${line.qty} ${unit} × ${peso(price)}`,
      line: grossTotal({ qty: line.qty, unitPrice: price }),
    };
  });
}
