import { keepPreviousData, useQuery, type UseQueryOptions } from '@tanstack/react-query';

import { useFreshInSight } from './useFreshInSight';

interface ListOptions<Data> extends UseQueryOptions<Data> {
  /** Half a minute unless it says otherwise. */
  staleTime?: number;
  enabled?: boolean;
}

/**
 * Reads one page of a list, and again when somebody comes back to it. The previous page stays until the new one has
 * arrived, so that a list never flickers while somebody types or turns pages. Its rows can't be opened in the meantime,
 * because they would be taken for the new result.
 */
export function useListQuery<Data>({ staleTime = 30_000, ...options }: ListOptions<Data>) {
  useFreshInSight(options.queryKey, staleTime, options.enabled);
  return useQuery({ ...options, staleTime, placeholderData: keepPreviousData });
}
