import { useLocalSearchParams } from 'expo-router';

import { useInvoiceOne } from '@/client/orders/useInvoices';
import { DetailSkeleton } from '@/kit/detail/DetailSkeleton';
import { ErrorState } from '@/kit/ErrorState';
import { useShellLayout } from '@/kit/shellLayout';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { Invoice } from './Invoice';

/** One invoice: what was sold, what has been paid and what is still due. */
export function OnlineInvoiceScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { tablet } = useShellLayout();
  const { data: invoice, error, isLoading, refetch } = useInvoiceOne(id);
  const name = invoice?.invoiceNo ?? 'Invoice';
  const skeleton = <DetailSkeleton preset="invoice" tabs={3} />;
  return (
    <OnlineScreen title={tablet && invoice ? '' : name} name={name} skeleton={skeleton}>
      {invoice && <Invoice invoice={invoice} />}
      {!invoice && isLoading && skeleton}
      {!invoice && !isLoading && <ErrorState error={error} onRetry={() => void refetch()} />}
    </OnlineScreen>
  );
}
