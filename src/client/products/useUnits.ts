import { useQuery } from '@tanstack/react-query';

import { PRODK } from '@/client/cache/queryKeys';

import { fetchUnits } from './units';

export function useUnits() {
  return useQuery({ queryKey: PRODK.units, queryFn: fetchUnits, staleTime: 300_000 });
}
