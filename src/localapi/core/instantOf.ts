import { bizIsoOffset, isValidDayKey, phDayKey } from '@/rules/businessTime';

import { fieldWords } from './fieldWords';
import { invalid } from './replies';

/**
 * The time of a document for which a screen only sends a business day: now for today, noon for any other day. A full
 * timestamp is kept, and no date means now.
 */
export function instantOf(value: unknown, field: string): string {
  const text = typeof value === 'string' ? value.trim() : '';
  const now = new Date();
  if (text === '' || text === phDayKey(now)) return now.toISOString();
  const time = Date.parse(text.length > 10 ? text : `${text}T12:00:00${bizIsoOffset()}`);
  // The calendar has no 30 February, but the date parser would turn it into a day in March.
  if (Number.isNaN(time) || !isValidDayKey(text.slice(0, 10))) {
    invalid(field, `The ${fieldWords(field)} is not a valid date.`);
  }
  return new Date(time).toISOString();
}
