import { currencySymbol } from './displayPrefs';

/** Whole centavos, as money is stored and calculated. The compiler refuses them where pesos belong. */
export type Centavos = number & { readonly unit?: 'centavo' };

/** As money travels over HTTP, and as screens keep it. */
export type Pesos = number & { readonly unit?: 'peso' };

export const VAT_RATE = 0.12;

/**
 * Pesos from a request as centavos, rounding halves up. Something that isn't a number gives NaN: routes check amounts
 * before converting them.
 */
export function cents(amount: unknown): Centavos {
  if (typeof amount === 'object' && amount !== null) return Number.NaN;
  return Math.round(Number(amount ?? 0) * 100);
}

export function pesos(centavos: Centavos | null | undefined): Pesos {
  return Math.round(centavos ?? 0) / 100;
}

/** Rounds calculated amounts to whole centavos, halves away from zero. */
export function roundCentavos(amount: Centavos): Centavos {
  return Math.sign(amount) * Math.round(Math.abs(amount)) + 0;
}

export function pesosToCentavos(amount: Pesos): Centavos {
  return roundCentavos(amount * 100);
}

export function isWholeCentavos(amount: Pesos): boolean {
  return pesos(pesosToCentavos(amount)) === amount;
}

/** What so many cost at this price. Multiplied in centavos: 0.25 × 0.58 in pesos is a centavo less. */
export function grossOf(qty: number, price: Pesos): Pesos {
  return pesos(roundCentavos(qty * pesosToCentavos(price)));
}

/** ₱1,234.50. The digits are grouped here, because engines differ in their locale data. */
export function formatPeso(centavos: Centavos, { symbol = currencySymbol() }: { symbol?: string } = {}): string {
  const [whole = '0', decimals = '00'] = (Math.abs(centavos) / 100).toFixed(2).split('.');
  const sign = centavos < 0 ? '-' : '';
  return `${symbol}${sign}${grouped(whole)}.${decimals}`;
}

/** 10000 as 10,000. */
export function grouped(digits: string): string {
  return digits.replace(/\B(?=(\d{3})+$)/g, ',');
}
