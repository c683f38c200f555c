import { isValidDayKey } from './businessTime';
import { digits } from './digits';
import { formatDayKey, shopDateFormat } from './displayPrefs';

/** A date as far as it has been typed: only digits count, and the separators of the shop's date format are added. */
export function formatDateDigits(text: string): string {
  const { parts, mark } = shopDate();
  const typed = digits(text);
  let start = 0;
  const groups = parts.map(({ length }) => typed.slice(start, (start += length)));
  return groups.filter((group) => group !== '').join(mark);
}

/** The day of a complete date in the shop's date format, or null if the calendar has no such day. */
export function typedToDayKey(text: string): string | null {
  const { parts, mark } = shopDate();
  const typed = text.split(mark);
  const dayKey = ['YYYY', 'MM', 'DD'].map((part) => typed[parts.indexOf(part)]).join('-');
  return typed.length === 3 && isValidDayKey(dayKey) ? dayKey : null;
}

/** A day in the format in which it is typed, or an empty text for none. */
export function dayKeyToTyped(dayKey: string): string {
  return /^\d{4}-\d\d-\d\d$/.test(dayKey) ? formatDayKey(dayKey) : '';
}

function shopDate(): { parts: string[]; mark: string } {
  const format = shopDateFormat();
  const mark = format.charAt(format.search(/\W/));
  return { parts: format.split(mark), mark };
}
