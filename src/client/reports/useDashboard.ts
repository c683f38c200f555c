import { useQuery } from '@tanstack/react-query';

import { DASHBOARDK } from '@/client/cache/queryKeys';

import { fetchDashboard, type DashboardPeriod } from './dashboard';

/**
 * Thirty days of figures take a phone a while. Who has them refreshed every so often is content with figures of that
 * age, also when a screen opens.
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
