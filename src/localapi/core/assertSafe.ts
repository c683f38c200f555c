import { fieldWords } from './fieldWords';
import { invalid } from './replies';

/**
 * Refuses a quantity, an amount in centavos or a total made of them beyond the numbers that are kept exactly, as when
 * a barcode was scanned into the field.
 */
export function assertSafe(field: string, ...numbers: readonly number[]): void {
  const refusal = sizeRefusal(field, ...numbers);
  if (refusal !== null) invalid(field, refusal);
}

/** Why the numbers can't be kept, or null. */
export function sizeRefusal(field: string, ...numbers: readonly number[]): string | null {
  if (numbers.every((number) => Math.abs(number) <= Number.MAX_SAFE_INTEGER)) return null;
  return `The ${fieldWords(field)} is too large.`;
}
