import { fmt } from './fmt';

/** "1 box", "2.50 boxes"; only the number for a product without a unit. */
export function inUnits(quantity: number, unit: string | null, write = fmt.qty): string {
  const number = write(quantity);
  if (unit === null) return number;
  return `${number} ${quantity === 1 ? unit : unitsOf(unit)}`;
}

/** "boxes", "lenses". Shops call many units by a word for several: "pcs", "tablets". */
export function unitsOf(unit: string): string {
  if (/[^s]s$/i.test(unit) && !/\b(?:gas|lens)$/i.test(unit)) return unit;
  return `${unit}${/(?:s|x|z|ch|sh)$/i.test(unit) ? 'es' : 's'}`;
}
