import { currencyWord, formatDate, formatDateTime } from './displayPrefs';
import { formatPeso, grouped, type Pesos, pesosToCentavos } from './money';
import { roundQty } from './roundQty';

/** As it arrives from a request: a number, or a text that starts with one. */
type Sent<Amount extends number> = Amount | string | null | undefined;

/** How all screens write amounts, quantities, dates and times. */
export const fmt = {
  money: (pesos: Sent<Pesos>) => formatPeso(pesosToCentavos(read(pesos)), { symbol: '' }),
  /** As a screen reader says it: "1,234.50 pesos". */
  spokenMoney: (pesos: Sent<Pesos>) => `${fmt.money(pesos)} ${currencyWord(read(pesos))}`,
  qty: (quantity: Sent<number>) => {
    const number = read(quantity);
    return Number.isInteger(number) ? String(number) : number.toFixed(2);
  },
  /** For what somebody types against, such as a limit: all digits count. */
  exactQty: (quantity: Sent<number>) => String(roundQty(read(quantity))),
  /** A change: "+3", "-2.50". */
  signedQty: (quantity: Sent<number>) => `${read(quantity) > 0 ? '+' : ''}${fmt.qty(quantity)}`,
  /** A count for the screen: 10,000. */
  count: (howMany: number) => grouped(String(howMany)),
  dateShort: formatDate,
  dateTime: formatDateTime,
};

/** ₱1,234.50, with a real minus sign before the symbol. */
export function peso(pesos: Sent<Pesos>): string {
  const centavos = pesosToCentavos(read(pesos));
  return `${centavos < 0 ? '−' : ''}${formatPeso(Math.abs(centavos))}`;
}

/** "1 sale", "10,000 sales". */
export function counted(howMany: number, one: string, many = `${one}s`): string {
  return `${fmt.count(howMany)} ${howMany === 1 ? one : many}`;
}

function read(value: Sent<number>): number {
  const number = Number.parseFloat(String(value ?? 0));
  return Number.isFinite(number) ? number : 0;
}
