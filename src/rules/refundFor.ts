import { roundCentavos } from './money';
import { roundQty } from './roundQty';

/** A line of a sale or an order with what came back of it so far. Money is in centavos. */
export interface RefundedLine {
  quantity: number;
  lineTotal: number;
  returned: number;
  refunded: number;
}

/** What a quantity of the line was paid with. Whatever empties the line takes what rounding left. */
export function refundFor({ quantity, lineTotal, returned, refunded }: RefundedLine, qty: number): number {
  const rest = Math.max(0, lineTotal - refunded);
  if (roundQty(quantity - returned - qty) <= 0) return rest;
  return Math.min(rest, roundCentavos((lineTotal * qty) / quantity));
}
