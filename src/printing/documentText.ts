import { UNREADABLE } from '@/rules/businessTime';
import { formatDate } from '@/rules/displayPrefs';
import { type Centavos, formatPeso } from '@/rules/money';

/** The business day in the workspace's date format; what is no date stays as it is written. */
export function dateText(value: string | null): string {
  const day = formatDate(value);
  return day === UNREADABLE ? (value ?? '') : day;
}

/** ₱1,234.50, with the minus of a keyboard before the currency sign. */
export function moneyText(centavos: Centavos): string {
  return `${centavos < 0 ? '-' : ''}${formatPeso(Math.abs(centavos))}`;
}

/** At most three decimals, and none that are zero. */
export function qtyText(quantity: number): string {
  return String(Math.round(quantity * 1000) / 1000);
}
