/** What a price earns over the cost, as a whole percentage of the price; null without a price. */
export function marginOf(price: number | null, cost: number): number | null {
  return price !== null && price > 0 ? Math.round(((price - cost) / price) * 100) + 0 : null;
}
