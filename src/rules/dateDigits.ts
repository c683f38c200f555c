import { digits } from './digits';

/** "02/29/2024" as far as it is typed: only the digits count, the slashes come by themselves. */
export function formatUsDigits(text: string): string {
  return shaped(text, [2, 2, 4], '/');
}

/** The same for dates that begin with the year: "2024-02-29". */
export function formatDateDigits(text: string): string {
  return shaped(text, [4, 2, 2], '-');
}

/** The day of a whole "MM/DD/YYYY", or null when the calendar has no such day. */
export function usToDayKey(text: string): string | null {
  const [, month, day, year] = /^(\d\d)\/(\d\d)\/(\d{4})$/.exec(text) ?? [];
  const dayKey = `${year}-${month}-${day}`;
  return isValidDayKey(dayKey) ? dayKey : null;
}

export function dayKeyToUs(dayKey: string): string {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)$/.exec(dayKey) ?? [];
  return year === undefined ? '' : `${month}/${day}/${year}`;
}

/** Whether a text names a day that the calendar has. */
export function isValidDayKey(text: string): boolean {
  if (!/^\d{4}-\d\d-\d\d$/.test(text)) return false;
  const midnight = new Date(`${text}T00:00:00.000Z`);
  return !Number.isNaN(midnight.getTime()) && midnight.toISOString().startsWith(text);
}

function shaped(text: string, groups: readonly number[], mark: string): string {
  const typed = digits(text);
  let start = 0;
  const parts = groups.map((length) => typed.slice(start, (start += length)));
  return parts.filter((part) => part !== '').join(mark);
}
