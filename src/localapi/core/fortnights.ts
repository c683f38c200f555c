import { DAY } from '@/rules/businessTime';

const FORTNIGHT = 14 * DAY;

/** A long period in parts, the earliest first. A sale waits until what is read at once has been read. */
export function* fortnights({ from, to }: { from: string; to: string }): Generator<{ from: string; to: string }> {
  let start = from;
  // A window without a beginning or an end stays whole.
  while (Date.parse(start) + FORTNIGHT < Date.parse(to)) {
    const next = new Date(Date.parse(start) + FORTNIGHT).toISOString();
    yield { from: start, to: next };
    start = next;
  }
  yield { from: start, to };
}
