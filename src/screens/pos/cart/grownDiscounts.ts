import type { Pesos } from '@/rules/money';

import type { CartDiscount, CartLine } from './CartLine';
import { cartTotals } from './cartMath';

/** A discount that takes off more than a manager has approved. */
export interface GrownDiscount {
  name: string;
  /** Its line, or null for a discount on the whole sale. */
  line: CartLine | null;
  from: Pesos;
  to: Pesos;
}

/** Goes by the cart's own prices, or by those of the backend once they are known. */
export function grownDiscounts(
  { lines, discount }: { lines: readonly CartLine[]; discount: CartDiscount },
  priced?: { discount_amount: Pesos; items: readonly { discount_amount: Pesos }[] },
): GrownDiscount[] {
  const whole = priced?.discount_amount ?? cartTotals(lines, discount).discountAmount;
  const all = [
    { type: discount.type, line: null, from: discount.seen, to: whole },
    ...lines.map((line, index) => ({
      type: line.discountType,
      line,
      from: line.discountSeen,
      to: priced?.items[index]?.discount_amount ?? line.discountAmt,
    })),
  ];
  return all.flatMap(({ type, line, from, to }) =>
    type?.requires_approval && from !== undefined && to > from ? [{ name: type.name, line, from, to }] : [],
  );
}
