import { fmt } from './fmt';

/** "1 box", "2.50 boxes"; only the number for a product without a unit. */
export function inUnits(quantity: number, unit: string | null, write = fmt.qty): string {
  const number = write(quantity);
  if (unit === null) return number;
  const ending = /(?:s|x|z|ch|sh)$/i.test(unit) ? 'es' : 's';
  return `${number} ${unit}${quantity === 1 ? '' : ending}`;
}
