import { roundCentavos } from './money';
import { roundQty } from './roundQty';

/** A line of a sale or an order, and what was returned of it so far. Money is in centavos. */
export interface RefundedLine {
  quantity: number;
  lineTotal: number;
  returned: number;
  refunded: number;
}

/** What was paid for a quantity of the line. The return that takes the last of it gets what rounding has left. */
export function refundFor({ quantity, lineTotal, returned, refunded }: RefundedLine, qty: number): number {
  const rest = Math.max(0, lineTotal - refunded);
  if (roundQty(quantity - returned - qty) <= 0) return rest;
  return Math.min(rest, roundCentavos((lineTotal * qty) / quantity));
}
