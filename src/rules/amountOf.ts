import type { Pesos } from './money';
import { readNumber } from './readNumber';

/** Typed pesos, or null for none. Forms refuse to save an amount that can't be read. */
export function amountOf(text: string): Pesos | null {
  const amount = readNumber(text, null);
  return amount === 'unreadable' ? null : amount;
}
