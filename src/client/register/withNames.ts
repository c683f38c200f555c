/** A server may name a product by its id, which tells nobody which one it is. A bare number may be a quantity. */
export function withNames(refusal: string, names: ReadonlyMap<string, string>): string {
  return refusal.replaceAll(/\b(?!\d+(?![\w-]))[\w-]+/g, (word) => names.get(word) ?? word);
}
