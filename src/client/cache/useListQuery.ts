import { keepPreviousData, useQuery, type UseQueryOptions } from '@tanstack/react-query';

/**
 * Reads one page of a list. The one before stays until it has come, so that a list never blinks while somebody types
 * or turns pages. Its rows can't be opened meanwhile: one of them would be taken for what is searched.
 */
export function useListQuery<Data>(options: UseQueryOptions<Data>) {
  return useQuery({ ...options, placeholderData: keepPreviousData });
}
