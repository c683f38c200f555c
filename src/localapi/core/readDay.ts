import { isValidDayKey } from '@/rules/businessTime';

import { fieldWords } from './fieldWords';
import { trimmed } from './params';
import { invalid } from './replies';

/** The day of a date or a timestamp. Null and the empty text mean no day. */
export function readDay(field: string, value: unknown): string | null {
  if (value === null || value === '') return null;
  const day = trimmed(value)?.slice(0, 10) ?? '';
  if (isValidDayKey(day)) return day;
  return invalid(field, `The ${fieldWords(field)} is not a valid date.`);
}
