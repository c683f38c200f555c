import { DAY } from '@/rules/businessTime';

/** The Monday and the Sunday of the week that a day is in. */
export function currentWeekRange(dayKey: string): { from: string; to: string } {
  const day = Date.parse(dayKey);
  const monday = day - ((new Date(day).getUTCDay() + 6) % 7) * DAY;
  return { from: keyOf(monday), to: keyOf(monday + 6 * DAY) };
}

function keyOf(day: number): string {
  return new Date(day).toISOString().slice(0, 10);
}
