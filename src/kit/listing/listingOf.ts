import { apiErrorMessage } from '@/client/http/errors';

interface ListQuery {
  data?: unknown;
  error: unknown;
  isRefetching: boolean;
  refetch: () => unknown;
}

/** What a `Listing` shows of the query that its rows come from. A failed refresh keeps the rows on screen. */
export function listingOf({ data, error, isRefetching, refetch }: ListQuery) {
  const again = () => void refetch();
  return {
    loading: data === undefined,
    error: error && data === undefined ? apiErrorMessage(error) : undefined,
    onRetry: again,
    refreshing: isRefetching,
    onRefresh: again,
  };
}
