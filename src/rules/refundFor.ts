import { type Centavos, roundCentavos } from './money';
import { roundQty } from './roundQty';

/** A line of a sale or an order, and what was returned of it so far. */
export interface RefundedLine {
  quantity: number;
  lineTotal: Centavos;
  returned: number;
  refunded: Centavos;
}

/** What was paid for a quantity of the line. The return that takes the last of it gets what rounding has left. */
export function refundFor({ quantity, lineTotal, returned, refunded }: RefundedLine, qty: number): Centavos {
  const rest = Math.max(0, lineTotal - refunded);
  if (roundQty(quantity - returned - qty) <= 0) return rest;
  return Math.min(rest, roundCentavos((lineTotal * qty) / quantity));
}
