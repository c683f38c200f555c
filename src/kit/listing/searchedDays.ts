import { fmt } from '@/rules/fmt';

import { rangeLabel } from './rangeLabel';

/** For a list that opens with a few days only: names them where a search finds nothing. */
export function searchedDays({ from, to }: { from: string; to: string }): string {
  const days = from === to ? fmt.dateShort(from) : rangeLabel(from, to);
  return days === ''
    ? 'Nothing matches — try clearing filters.'
    : `Days searched: ${days}. To find more, change the dates or clear a filter.`;
}
