import { keepPreviousData, useQuery, type QueryKey } from '@tanstack/react-query';

interface ListRead<Data> {
  queryKey: QueryKey;
  queryFn: () => Promise<Data>;
  staleTime: number;
  enabled?: boolean;
}

/**
 * Reads one page of a list. The one before stays until it has come, so that a list never blinks while somebody types
 * or turns pages. Its rows can't be opened meanwhile: one of them would be taken for what is searched.
 */
export function useListQuery<Data>(read: ListRead<Data>) {
  return useQuery({ ...read, placeholderData: keepPreviousData });
}
