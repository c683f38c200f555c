/** Quantities have nine decimals: what binary fractions leave beyond them (1.1 kg less 0.6) is dust, not stock. */
export function roundQty(qty: number): number {
  return Number(qty.toFixed(9)) + 0;
}
