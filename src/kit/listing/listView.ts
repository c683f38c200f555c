import { apiErrorMessage } from '@/client/http/errors';
import type { Page } from '@/rules/wire';

/** What a list needs of the query that reads it. */
export interface ListQuery<Data> {
  data?: Data;
  error: unknown;
  /** The data is that of what was asked before. */
  isPlaceholderData?: boolean;
  isRefetching: boolean;
  refetch: () => unknown;
}

interface ListView<Item> {
  rows: readonly Item[];
  /** Those of what was asked before: they stay in sight, but nobody may take them for what was found. */
  outdated: boolean;
  /** It never says that there is nothing before it knows. */
  loading: boolean;
  /** Only where there are no rows: a failed refresh keeps them. */
  error?: string;
  /** The page that was asked for is gone with the rows that were on it. */
  gone: boolean;
}

/** What a list shows of what it has read so far. */
export function listView<Item>(query: ListQuery<Page<Item>>, page: number): ListView<Item> {
  const { data, error, isPlaceholderData: outdated = false } = query;
  if (data === undefined) {
    return { rows: [], outdated, loading: true, error: error ? apiErrorMessage(error) : undefined, gone: false };
  }
  const gone = !outdated && page > data.lastPage;
  return { rows: data.rows, outdated, loading: gone || (outdated && data.rows.length === 0), gone };
}

/** The same query, with its data as a list shows it. */
export function shownAs<Data, Shown>(query: ListQuery<Data>, show: (data: Data) => Shown): ListQuery<Shown> {
  const { data, error, isPlaceholderData, isRefetching, refetch } = query;
  return { data: data === undefined ? undefined : show(data), error, isPlaceholderData, isRefetching, refetch };
}

/** The same list, with its rows as it shows them. */
export function rowsAs<Item, Row>(query: ListQuery<Page<Item>>, row: (item: Item) => Row): ListQuery<Page<Row>> {
  return shownAs(query, (page) => ({ ...page, rows: page.rows.map(row) }));
}

/** For what is read all at once. The total counts also what a search on the device has left out. */
export function onlyPage<Item>(rows: Item[], total = rows.length): Page<Item> {
  return { rows, total, page: 1, lastPage: 1 };
}
