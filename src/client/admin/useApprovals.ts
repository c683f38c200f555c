import { APPROVALSK, DECISION_CHANGES } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { useWrite } from '@/client/cache/useWrite';

import { fetchApprovals, reviewApproval, type Approval } from './approvals';

export function useApprovals(type: string, page: number) {
  return useListQuery({
    queryKey: APPROVALSK.page(type, page),
    queryFn: () => fetchApprovals({ ...(type !== '' && { type }), page }),
    staleTime: 15_000,
  });
}

export interface Review {
  approval: Approval;
  approve: boolean;
  note: string;
  pin?: string;
}

/** The inbox says itself how it went. */
export function useReviewApproval() {
  return useWrite(
    ({ approval, approve, note, pin }: Review) => reviewApproval(approval, approve, note, pin),
    DECISION_CHANGES,
    null,
  );
}
