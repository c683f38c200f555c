import { useRouter } from 'expo-router';
import Truck from 'lucide-react-native/icons/truck';

import type { SupplierRow } from '@/client/inventory/suppliers';
import { useSupplierList } from '@/client/inventory/useSupplierList';
import { ListPage } from '@/kit/listing/ListPage';
import { useListState } from '@/kit/listing/useListState';
import { useOpened } from '@/kit/listing/useOpened';
import { counted } from '@/rules/fmt';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { SupplierDrawer } from './SupplierDrawer';

/** Whom the shop buys from. */
export function OnlineSuppliersScreen() {
  const router = useRouter();
  const list = useListState();
  const suppliers = useSupplierList(list.search, list.page);
  const [opened, setOpened] = useOpened(suppliers.data?.rows);

  return (
    <OnlineScreen title="Suppliers">
      <ListPage
        desc="Vendors and contact details"
        add={{
          label: 'Add supplier',
          needs: 'inventory.receive',
          onPress: () => router.push('/online/supplier-form'),
        }}
        list={list}
        query={suppliers}
        search={{ placeholder: 'Search name, contact, phone' }}
        row={supplierRow}
        cols={[2, 1.6, 0.9]}
        onOpen={setOpened}
        count="supplier"
        empty={{ title: 'No suppliers yet', subtitle: 'Add the vendors you receive stock from.' }}
        noMatch={{ title: 'No matching suppliers', subtitle: 'Try another search.' }}
      />
      <SupplierDrawer supplier={opened} onClose={() => setOpened(null)} />
    </OnlineScreen>
  );
}

function supplierRow({ name, contactPerson, phone, tin, isActive, receipts }: SupplierRow) {
  const contact = [contactPerson, phone].filter(Boolean).join(' · ');
  const taxNumber = tin === null ? '' : `TIN ${tin}`;
  return {
    icon: Truck,
    tone: isActive ? 'info' : 'muted',
    title: name,
    meta: contact || taxNumber,
    extra: contact === '' ? '' : taxNumber,
    value: counted(receipts, 'receipt'),
    pill: isActive ? 'Active' : 'Inactive',
    pillTone: isActive ? 'success' : 'muted',
    muted: !isActive,
  } as const;
}
