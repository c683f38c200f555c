import { useLocalSearchParams } from 'expo-router';

import { NEW_SUPPLIER, supplierDraft } from '@/client/inventory/suppliers';
import { useSupplier } from '@/client/inventory/useSupplierList';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { FreshRecord } from '@/kit/records/FreshRecord';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { SupplierForm } from './SupplierForm';
import { CHANGING_SUPPLIERS } from './supplierRules';

export function SupplierFormScreen() {
  const { id = '' } = useLocalSearchParams<{ id?: string }>();
  return (
    <OnlineScreen
      title={id === '' ? 'New Supplier' : 'Edit Supplier'}
      needs={id === '' ? 'inventory.receive' : CHANGING_SUPPLIERS}
      skeleton={<PageSkeleton />}
    >
      {id === '' ? <SupplierForm start={NEW_SUPPLIER} /> : <KnownSupplier id={id} />}
    </OnlineScreen>
  );
}

function KnownSupplier({ id }: { id: string }) {
  return (
    <FreshRecord query={useSupplier(id)}>{(supplier) => <SupplierForm start={supplierDraft(supplier)} />}</FreshRecord>
  );
}
