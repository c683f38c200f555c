import { useQuery } from '@tanstack/react-query';

import { canSeeApprovals, fetchApprovalCount } from '@/client/admin/approvals';
import { APPROVALSK } from '@/client/cache/queryKeys';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';

/** How many requests are waiting for a decision; none for people who may not see them. */
export function useApprovalBadge(): number {
  const enabled = useTerminalAuth(({ user }) => canSeeApprovals(user));
  const { data = 0 } = useQuery({
    queryKey: APPROVALSK.count,
    queryFn: fetchApprovalCount,
    enabled,
    staleTime: 30_000,
    refetchInterval: 300_000,
  });
  return enabled ? data : 0;
}
