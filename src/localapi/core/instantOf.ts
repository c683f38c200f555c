import { bizIsoOffset, phDayKey } from '@/rules/businessTime';
import { isValidDayKey } from '@/rules/dateDigits';

import { fieldWords } from './fieldWords';
import { invalid } from './replies';

/**
 * The moment of a document that a screen dates by a business day: now for today, noon for another day. A full instant
 * stays as it is, and no date means now.
 */
export function instantOf(value: unknown, field: string): string {
  const text = typeof value === 'string' ? value.trim() : '';
  const now = new Date();
  if (text === '' || text === phDayKey(now)) return now.toISOString();
  const time = Date.parse(text.length > 10 ? text : `${text}T12:00:00${bizIsoOffset()}`);
  // The calendar has no 30 February, though the clock would take it for a day in March.
  if (Number.isNaN(time) || !isValidDayKey(text.slice(0, 10))) {
    invalid(field, `The ${fieldWords(field)} is not a valid date.`);
  }
  return new Date(time).toISOString();
}
