import { usePosTransactions, useSalesFeed } from '@/client/register/usePos';
import { rowsAs, type ListQuery } from '@/kit/listing/listView';
import type { Page } from '@/rules/wire';

import { feedQuery, salesQuery, type HistoryFilters } from './historyFilters';
import { feedRow, saleRow, type HistoryRow } from './historyRows';

/** One page of the sales history. It includes orders for people who may read reports. */
export function useHistory(
  filters: HistoryFilters,
  search: string,
  page: number,
  withOrders: boolean,
): ListQuery<Page<HistoryRow>> {
  const feed = useSalesFeed(feedQuery(filters, search, page), withOrders);
  const sales = usePosTransactions(salesQuery(filters, search, page), !withOrders);
  return withOrders ? rowsAs(feed, feedRow) : rowsAs(sales, saleRow);
}
