import { shortDate } from '@/rules/businessTime';

const MOST_LABELS = 7;

/** The days that are named under the chart, spread over them, and always the last one. */
export function dayLabels(periods: readonly string[]): string[] {
  const last = periods.length - 1;
  const step = Math.max(1, Math.floor(last / 5));
  return periods
    .filter((_, index) => index % step === 0 || index === last)
    .slice(-MOST_LABELS)
    .map((period) => (/^\d{4}-\d\d-\d\d$/.test(period) ? shortDate(period) : period));
}
