import { keepPreviousData, useQuery, type UseQueryOptions } from '@tanstack/react-query';

/**
 * Reads one page of a list. The previous page stays until the new one has arrived, so that a list never flickers while
 * somebody types or turns pages. Its rows can't be opened in the meantime, because they would be taken for the new
 * result.
 */
export function useListQuery<Data>(options: UseQueryOptions<Data>) {
  return useQuery({ ...options, placeholderData: keepPreviousData });
}
