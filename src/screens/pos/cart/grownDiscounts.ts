import type { Pesos } from '@/rules/money';

import type { CartDiscount, CartLine } from './CartLine';
import { cartTotals } from './cartMath';

/** A discount that takes off more than a manager has approved. */
export interface GrownDiscount {
  name: string;
  /** Null for a discount on the whole sale. */
  product: string | null;
  from: Pesos;
  to: Pesos;
}

export function grownDiscounts(cart: { lines: readonly CartLine[]; discount: CartDiscount }): GrownDiscount[] {
  const { lines, discount } = cart;
  const all = [
    { type: discount.type, product: null, from: discount.seen, to: cartTotals(lines, discount).discountAmount },
    ...lines.map((line) => ({
      type: line.discountType,
      product: line.productName,
      from: line.discountSeen,
      to: line.discountAmt,
    })),
  ];
  return all.flatMap(({ type, product, from, to }) =>
    type?.requires_approval && from !== undefined && to > from ? [{ name: type.name, product, from, to }] : [],
  );
}
