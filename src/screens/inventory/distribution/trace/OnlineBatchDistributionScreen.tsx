import { useLocalSearchParams } from 'expo-router';

import { useBatchTrace } from '@/client/inventory/useDistribution';
import { DetailSkeleton } from '@/kit/detail/DetailSkeleton';
import { ErrorState } from '@/kit/ErrorState';
import { useShellLayout } from '@/kit/shellLayout';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { LotTrace } from './LotTrace';
import { lotTitle } from './lotTexts';

/** Where a lot came from, where it went, and whom to tell when it is recalled. */
export function OnlineBatchDistributionScreen() {
  const { batchId = '' } = useLocalSearchParams<{ batchId?: string }>();
  const { tablet } = useShellLayout();
  const { data: trace, error, isLoading, refetch } = useBatchTrace(batchId);
  const name = trace ? lotTitle(trace) : 'Batch trace';
  return (
    <OnlineScreen title={tablet && trace ? '' : name} name={name} skeleton={<DetailSkeleton preset="batch" />}>
      {trace && <LotTrace id={batchId} trace={trace} />}
      {!trace && isLoading && <DetailSkeleton preset="batch" />}
      {!trace && !isLoading && <ErrorState error={error} onRetry={() => void refetch()} />}
    </OnlineScreen>
  );
}
