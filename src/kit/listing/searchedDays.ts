import { rangeLabel } from './rangeLabel';

/** For a list that opens with a few days only: names them where a search finds none of its "orders". */
export function searchedDays(what: string, { from, to }: { from: string; to: string }): string {
  const days = rangeLabel(from, to);
  return days === ''
    ? `No ${what} match — try clearing filters.`
    : `Days searched: ${days}. To find more, change the dates or clear a filter.`;
}
