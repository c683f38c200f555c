import { useQuery } from '@tanstack/react-query';

import { DASHBOARDK } from '@/client/cache/queryKeys';

import { fetchDashboard, type DashboardPeriod } from './dashboard';

/**
 * Calculating thirty days of figures takes a phone a while. Callers that refresh regularly accept figures of that age,
 * also when a screen opens.
 */
export function useDashboard(period: DashboardPeriod, enabled = true, refetchInterval?: number) {
  return useQuery({
    queryKey: DASHBOARDK.period(period),
    queryFn: () => fetchDashboard(period),
    enabled,
    staleTime: refetchInterval ?? 60_000,
    refetchInterval,
  });
}
