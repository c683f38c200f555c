import { invalid } from './replies';

/**
 * Refuses a quantity, an amount in centavos or a total made of them beyond the numbers that are kept exactly, as when
 * a barcode was scanned into the field.
 */
export function assertSafe(field: string, ...numbers: readonly number[]): void {
  if (numbers.every((number) => Math.abs(number) <= Number.MAX_SAFE_INTEGER)) return;
  const name = field.slice(field.lastIndexOf('.') + 1).replaceAll('_', ' ');
  invalid(field, `The ${name} is too large.`);
}
