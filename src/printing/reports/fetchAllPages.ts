import type { Page } from '@/rules/wire';

/** The most that the reports give at once. */
export const PER_PAGE = 500;
const MOST_PAGES = 200;

/** Reads a report to its end, or as far as one document can hold it. */
export async function fetchAllPages<Reply extends Page<unknown>>(
  fetchPage: (page: number) => Promise<Reply>,
  mostPages = MOST_PAGES,
): Promise<{ first: Reply; rows: Reply['rows']; missing: number }> {
  const first = await fetchPage(1);
  const rows: Reply['rows'] = [...first.rows];
  let last = first;
  for (let page = 2; page <= Math.min(last.lastPage, mostPages) && last.rows.length > 0; page += 1) {
    last = await fetchPage(page);
    rows.push(...last.rows);
  }
  return { first, rows, missing: Math.max(0, last.total - rows.length) };
}
