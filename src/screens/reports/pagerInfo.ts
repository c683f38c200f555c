import { fmt } from '@/rules/fmt';

/** "Showing 51–60 of 60 results". */
export function pagerInfo(page: number, perPage: number, total: number): string {
  if (total <= 0) return 'No results';
  const first = (page - 1) * perPage + 1;
  return `Showing ${fmt.count(first)}–${fmt.count(Math.min(page * perPage, total))} of ${fmt.count(total)} results`;
}
