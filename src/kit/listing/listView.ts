import { isNetworkError } from '@/client/http/errors';
import type { Page } from '@/rules/wire';

/** The part of a query's result that a list needs. */
export interface ListQuery<Data> {
  data?: Data;
  error: unknown;
  /** The data still belongs to the previous search, filters or page. */
  isPlaceholderData?: boolean;
  isRefetching: boolean;
  refetch: () => unknown;
}

interface ListView<Item> {
  rows: readonly Item[];
  /** The rows of the previous search stay visible, but marked, so that nobody takes them for the new result. */
  outdated: boolean;
  /** It only says that there is nothing once it knows. */
  loading: boolean;
  /** Only when there are no rows: a failed refresh keeps the old ones. */
  error?: unknown;
  /** The requested page no longer exists, because its rows are gone. */
  gone: boolean;
}

/** What a list shows of what it has read so far. */
export function listView<Item>(query: ListQuery<Page<Item>>, page: number): ListView<Item> {
  const { data, error, isPlaceholderData: outdated = false } = query;
  if (data === undefined) {
    return { rows: [], outdated, loading: true, error: error ?? undefined, gone: false };
  }
  const gone = !outdated && page > data.lastPage;
  // Something may have come since it was empty. Without a connection, what was read last has to do.
  const failure = data.rows.length === 0 && !isNetworkError(error) ? (error ?? undefined) : undefined;
  return { rows: data.rows, outdated, error: failure, loading: gone || (outdated && data.rows.length === 0), gone };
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

/** For lists that are read in one go. The total also counts rows that the search on the device has left out. */
export function onlyPage<Item>(rows: Item[], total = rows.length): Page<Item> {
  return { rows, total, page: 1, lastPage: 1 };
}
