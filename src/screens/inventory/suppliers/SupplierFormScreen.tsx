import { useLocalSearchParams } from 'expo-router';

import { apiErrorMessage } from '@/client/http/errors';
import { NEW_SUPPLIER, supplierDraft } from '@/client/inventory/suppliers';
import { useSupplier } from '@/client/inventory/useSupplierList';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { ErrorState } from '@/kit/ErrorState';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { SupplierForm } from './SupplierForm';

export function SupplierFormScreen() {
  const { id = '' } = useLocalSearchParams<{ id?: string }>();
  return (
    <OnlineScreen
      title={id === '' ? 'New Supplier' : 'Edit Supplier'}
      needs={id === '' ? 'inventory.receive' : 'inventory.adjust'}
      skeleton={<PageSkeleton />}
    >
      {id === '' ? <SupplierForm start={NEW_SUPPLIER} /> : <KnownSupplier id={id} />}
    </OnlineScreen>
  );
}

function KnownSupplier({ id }: { id: string }) {
  const { data, error, isFetchedAfterMount, refetch } = useSupplier(id);
  if (data && isFetchedAfterMount) return <SupplierForm start={supplierDraft(data)} />;
  if (error) return <ErrorState message={apiErrorMessage(error)} onRetry={() => void refetch()} />;
  return <PageSkeleton />;
}
