import { formatDate } from '@/rules/displayPrefs';

/** The business day in the workspace's date format; what is no date stays as it is written. */
export function dateText(value: string | null): string {
  return formatDate(value) || (value ?? '');
}

/** At most three decimals, and none that are zero. */
export function qtyText(quantity: number): string {
  return String(Math.round(quantity * 1000) / 1000);
}
