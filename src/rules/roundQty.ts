/** Quantities have nine decimals. What binary fractions leave beyond them (1.1 kg minus 0.6) isn't stock. */
export function roundQty(qty: number): number {
  return Number(qty.toFixed(9)) + 0;
}
