import { usePosTransactions, useSalesFeed } from '@/client/register/usePos';
import type { Page } from '@/rules/wire';

import { feedQuery, salesQuery, type HistoryFilters } from './historyFilters';
import { feedRow, saleRow, type HistoryRow } from './historyRows';

/** One page of what was sold. Orders are among it for those who may read reports. */
export function useHistory(filters: HistoryFilters, search: string, page: number, withOrders: boolean) {
  const feed = useSalesFeed(feedQuery(filters, search, page), withOrders);
  const sales = usePosTransactions(salesQuery(filters, search, page), !withOrders);
  const { isPlaceholderData, isRefetching, error, refetch } = withOrders ? feed : sales;
  const found: Page<HistoryRow> | undefined = withOrders
    ? feed.data && { ...feed.data, rows: feed.data.rows.map(feedRow) }
    : sales.data && { ...sales.data, rows: sales.data.rows.map(saleRow) };
  // The last page's figures stay under the list, so that its buttons keep their place, but never its sales: one of them
  // would be taken for what was searched.
  return { found, loading: found === undefined || isPlaceholderData, isRefetching, error, refetch };
}
