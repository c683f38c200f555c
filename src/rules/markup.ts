import type { Pesos } from './money';

/** The price that a markup in percent gives over a cost, in whole centavos. */
export function priceFromMarkup(cost: Pesos, markup: number): Pesos {
  return Math.round(cost * (1 + markup / 100) * 100) / 100;
}

/** The markup of a price over its cost as a whole percentage, or null if it can't be calculated. */
export function impliedMarkup(cost: Pesos | null, price: Pesos | null): number | null {
  return cost === null || !(cost > 0) || price === null ? null : Math.round(((price - cost) / cost) * 100) + 0;
}
