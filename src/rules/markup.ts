/** The price that a markup in percent gives over a cost, in whole centavos. */
export function priceFromMarkup(cost: number, markup: number): number {
  return Math.round(cost * (1 + markup / 100) * 100) / 100;
}

/** The whole percentage that a price stands over its cost; null where nothing can be said. */
export function impliedMarkup(cost: number | null, price: number | null): number | null {
  return cost === null || !(cost > 0) || price === null ? null : Math.round(((price - cost) / cost) * 100) + 0;
}
