import { fieldWords } from './fieldWords';
import { invalid } from './replies';

/**
 * Refuses quantities, amounts in centavos and totals that are too large to be stored exactly, as when a barcode was
 * scanned into the field.
 */
export function assertSafe(field: string, ...numbers: readonly number[]): void {
  const refusal = sizeRefusal(field, ...numbers);
  if (refusal !== null) invalid(field, refusal);
}

/** Why the numbers can't be stored, or null. */
export function sizeRefusal(field: string, ...numbers: readonly number[]): string | null {
  if (numbers.every((number) => Math.abs(number) <= Number.MAX_SAFE_INTEGER)) return null;
  return `The ${fieldWords(field)} is too large.`;
}
