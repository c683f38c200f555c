import { roundQty } from './roundQty';

/** How many base units a quantity of a selling unit contains. */
export function baseQuantity(quantity: number, packSize: number): number {
  return roundQty(quantity * packSize);
}
