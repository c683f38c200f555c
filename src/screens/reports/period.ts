import { DAY, phDayKey, type Instant } from '@/rules/businessTime';
import { fmt } from '@/rules/fmt';

/** Business days, both whole. */
export interface Period {
  from: string;
  to: string;
}

export const PRESETS = [
  { label: 'Today', days: 1 },
  { label: '7 days', days: 7 },
  { label: '30 days', days: 30 },
];

/** So many days, up to that of the instant. */
export function lastDays(days: number, now: Instant = Date.now()): Period {
  return { from: phDayKey(new Date(now).getTime() - (days - 1) * DAY), to: phDayKey(now) };
}

/** What is meant by two dates, in whatever order they were entered; null while one is missing. */
export function enteredPeriod({ from, to }: Period): Period | null {
  if (from === '' || to === '') return null;
  return from <= to ? { from, to } : { from: to, to: from };
}

/** Both ends count. */
export function dayCount({ from, to }: Period): number {
  return Math.max(1, Math.round((Date.parse(to) - Date.parse(from)) / DAY) + 1);
}

export function periodText(period: Period, today: string): string {
  const { from, to } = period;
  if (from !== to) return `${fmt.dateShort(from)} – ${fmt.dateShort(to)} · ${fmt.count(dayCount(period))} days`;
  return from === today ? `Today · ${fmt.dateShort(from)}` : fmt.dateShort(from);
}
