import { DAY } from '@/rules/businessTime';

const FORTNIGHT = 14 * DAY;

/** Enough for eight years. */
const MOST_PARTS = 200;

/**
 * A long period in parts, the earliest first. A sale waits until what is read at once has been read. Of a period that is
 * longer than any shop's past, the parts are longer, and `atOnce` makes one part of several fortnights.
 */
export function* fortnights(
  { from, to }: { from: string; to: string },
  atOnce = 1,
): Generator<{ from: string; to: string }> {
  const end = Date.parse(to);
  const length = Math.max(atOnce * FORTNIGHT, (end - Date.parse(from)) / MOST_PARTS);
  let start = from;
  // A window without a beginning or an end stays whole.
  while (Date.parse(start) + length < end) {
    const next = new Date(Date.parse(start) + length).toISOString();
    yield { from: start, to: next };
    start = next;
  }
  yield { from: start, to };
}
