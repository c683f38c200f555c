/** What a price earns over the cost, as a whole percentage of the price; null without a price or a readable cost. */
export function marginOf(price: number | null, cost: number): number | null {
  return price !== null && price > 0 && cost >= 0 ? Math.round(((price - cost) / price) * 100) + 0 : null;
}
