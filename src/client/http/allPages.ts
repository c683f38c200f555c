import type { Page } from '@/rules/wire';

/** All rows of a paged list, for totals and for choices that must be complete. */
export async function allPages<T>(fetchPage: (page: number) => Promise<Page<T>>): Promise<T[]> {
  const first = await fetchPage(1);
  const rows = [...first.rows];
  for (let page = 2; page <= first.lastPage; page += 1) rows.push(...(await fetchPage(page)).rows);
  return rows;
}
