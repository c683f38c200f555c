import { APPROVALSK, DECISION_CHANGES } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { useDecision } from '@/client/cache/useWrite';
import { apiErrorCode } from '@/client/http/errors';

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

/** Managers may not approve their own requests. */
export function isOwnRequest(error: Error): boolean {
  return apiErrorCode(error) === 'SELF_APPROVAL_NOT_ALLOWED';
}

export function useReviewApproval() {
  return useDecision(
    ({ approval, approve, note, pin }: Review) => reviewApproval(approval, approve, note, pin),
    DECISION_CHANGES,
    (_, { approval, approve }) => `${approve ? 'Approved' : 'Rejected'} ${approval.referenceNo ?? approval.typeLabel}`,
    (error) => (isOwnRequest(error) ? 'Another manager must review this' : 'Review failed'),
  );
}
