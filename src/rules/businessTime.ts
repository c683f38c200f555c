/** Business days follow the workspace's offset from UTC, in whole hours, and never the device's own time zone. */
export type Instant = string | number | Date;

const HOUR = 3_600_000;
/** In milliseconds. */
export const DAY = 24 * HOUR;

export const RANGE_DAYS: Readonly<Record<string, number>> = { '7d': 7, '30d': 30, '90d': 90 };

export const MONTHS = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
] as const;
export const MONTHS_SHORT = MONTHS.map((month) => month.slice(0, 3));
export const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'] as const;
export const WEEKDAYS_SHORT = WEEKDAYS.map((weekday) => weekday.slice(0, 3));

/** Stands for a date that can't be read, which an old backup may contain. It comes after all readable ones. */
export const UNREADABLE = '—';

let offsetHours = 8;

export function setBusinessOffsetHours(hours: number): void {
  offsetHours = hours;
}

export function businessOffsetHours(): number {
  return offsetHours;
}

/** Whether a text names a day that the calendar has. */
export function isValidDayKey(text: string): boolean {
  if (!/^\d{4}-\d\d-\d\d$/.test(text)) return false;
  const midnight = new Date(`${text}T00:00:00.000Z`);
  return isReadable(midnight) && midnight.toISOString().startsWith(text);
}

/** In milliseconds; NaN if it can't be read. Left to themselves, phones take the 13th month for January. */
export function timeOf(instant: Instant): number {
  const isText = typeof instant === 'string';
  return isText && !isValidDayKey(instant.slice(0, 10)) ? Number.NaN : new Date(instant).getTime();
}

/** The time shifted so that its UTC fields show the business's wall clock. */
export function businessClock(instant: Instant): Date {
  return new Date(timeOf(instant) + offsetHours * HOUR);
}

export function phDayKey(instant: Instant): string {
  return isoOf(businessClock(instant)).slice(0, 10);
}

/** The business day of a date or a timestamp. A date without a time is never shifted. */
export function dayOfDate(value: string): string {
  return value.length === 10 ? value : phDayKey(value);
}

/** The time that is this many periods of 24 hours later, or earlier for a negative number. */
export function daysLater(instant: Instant, days: number): string {
  return isoOf(new Date(timeOf(instant) + days * DAY));
}

/** Full periods of 24 hours from one time to another, or 0 if it hasn't come yet. */
export function fullDaysSince(instant: Instant, now: Instant = Date.now()): number {
  return Math.max(0, Math.floor((timeOf(now) - timeOf(instant)) / DAY) || 0);
}

/** Whole business days from one date or timestamp to another; NaN if one of them can't be read. */
export function daysBetween(from: string, to: string): number {
  return Math.round((timeOf(dayOfDate(to)) - timeOf(dayOfDate(from))) / DAY);
}

export function phDayStartUtc(dayKey: string): string {
  return new Date(dayStart(dayKey)).toISOString();
}

/** From the day's first to its last millisecond. */
export function phDayRange(dayKey: string): { from: string; to: string } {
  const start = dayStart(dayKey);
  return { from: new Date(start).toISOString(), to: new Date(start + DAY - 1).toISOString() };
}

export function todayWindow(now: Instant = Date.now()): {
  phToday: string;
  startUtc: string;
  nowUtc: string;
  elapsedMs: number;
} {
  const instant = new Date(now);
  const phToday = phDayKey(instant);
  const start = dayStart(phToday);
  return {
    phToday,
    startUtc: new Date(start).toISOString(),
    nowUtc: instant.toISOString(),
    elapsedMs: instant.getTime() - start,
  };
}

/** The day keys of "7d", "30d" or "90d", oldest first, ending with the given time's own day. */
export function rangeDayKeys(range: string, now: Instant = Date.now()): string[] {
  const days = Object.hasOwn(RANGE_DAYS, range) ? (RANGE_DAYS[range] ?? 0) : 0;
  const today = dayStart(phDayKey(now));
  return Array.from({ length: days }, (_, index) => phDayKey(today - (days - 1 - index) * DAY));
}

export function rangeWindow(range: string, now: Instant = Date.now()): { from: string; to: string } {
  const [first = phDayKey(now)] = rangeDayKeys(range, now);
  return { from: phDayStartUtc(first), to: new Date(now).toISOString() };
}

/** One total per day key, 0 where no row names the day. */
export function alignSeries(
  dayKeys: readonly string[],
  rows: readonly { day: string; total: number }[] | null | undefined,
): number[] {
  const totals = new Map(rows?.map((row) => [row.day, row.total]));
  return dayKeys.map((day) => totals.get(day) ?? 0);
}

/** The offset as an SQLite date modifier with its quotes, to group stored timestamps by business day. */
export function bizSqlOffset(): string {
  return `'${offsetHours < 0 ? '-' : '+'}${Math.abs(offsetHours)} hours'`;
}

export function bizIsoOffset(): string {
  return `${offsetHours < 0 ? '-' : '+'}${String(Math.abs(offsetHours)).padStart(2, '0')}:00`;
}

/** The time on the business's clock, with its offset: "2026-03-03T07:30:00+08:00". */
export function businessIso(instant: Instant): string {
  const clock = businessClock(instant);
  return isReadable(clock) ? clock.toISOString().slice(0, 19) + bizIsoOffset() : UNREADABLE;
}

export function shortDate(instant: Instant): string {
  const clock = businessClock(instant);
  return `${MONTHS_SHORT[clock.getUTCMonth()]} ${clock.getUTCDate()}`;
}

/** The time of day on the device's own clock. */
export function timeLabel(instant: Instant): string {
  const date = new Date(timeOf(instant));
  if (!isReadable(date)) return UNREADABLE;
  return clockTime(date.getHours(), date.getMinutes());
}

export function clockTime(hours: number, minutes: number): string {
  return `${hours % 12 || 12}:${String(minutes).padStart(2, '0')} ${hours < 12 ? 'AM' : 'PM'}`;
}

function isReadable(date: Date): boolean {
  return !Number.isNaN(date.getTime());
}

function isoOf(date: Date): string {
  return isReadable(date) ? date.toISOString() : UNREADABLE;
}

function dayStart(dayKey: string): number {
  return Date.parse(`${dayKey}T00:00:00.000Z`) - offsetHours * HOUR;
}
