import { currencySymbol } from './displayPrefs';

export const VAT_RATE = 0.12;

/**
 * Pesos from a request as centavos, rounding halves up. Something that isn't a number gives NaN: routes check amounts
 * before converting them.
 */
export function cents(amount: unknown): number {
  if (typeof amount === 'object' && amount !== null) return Number.NaN;
  return Math.round(Number(amount ?? 0) * 100);
}

export function pesos(centavos: number | null | undefined): number {
  return Math.round(centavos ?? 0) / 100;
}

/** Rounds calculated amounts to whole centavos, halves away from zero. */
export function roundCentavos(amount: number): number {
  return Math.sign(amount) * Math.round(Math.abs(amount)) + 0;
}

export function pesosToCentavos(amount: number): number {
  return roundCentavos(amount * 100);
}

/** ₱1,234.50. The digits are grouped here, because engines differ in their locale data. */
export function formatPeso(centavos: number, { symbol = currencySymbol() }: { symbol?: string } = {}): string {
  const [whole = '0', decimals = '00'] = (Math.abs(centavos) / 100).toFixed(2).split('.');
  const sign = centavos < 0 ? '-' : '';
  return `${symbol}${sign}${grouped(whole)}.${decimals}`;
}

/** 10000 as 10,000. */
export function grouped(digits: string): string {
  return digits.replace(/\B(?=(\d{3})+$)/g, ',');
}
