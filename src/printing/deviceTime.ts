import { timeOf } from '@/rules/businessTime';

/** An instant on the device's own clock: its day as "YYYY-MM-DD" and its time as "HH:MM:SS". Null for what is none. */
export function deviceTime(instant: string | number): { day: string; time: string } | null {
  const date = new Date(timeOf(instant));
  if (Number.isNaN(date.getTime())) return null;
  const clock = new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString();
  return { day: clock.slice(0, 10), time: clock.slice(11, 19) };
}

/** The day that a date or an instant names; a date without time is never shifted. */
export function dayOf(value: string): string {
  return /^\d{4}-\d{2}-\d{2}$/.test(value) ? value : (deviceTime(value)?.day ?? '');
}
