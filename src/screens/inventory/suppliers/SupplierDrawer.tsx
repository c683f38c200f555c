import { useRouter } from 'expo-router';

import type { SupplierRow } from '@/client/inventory/suppliers';
import { useDeleteSupplier } from '@/client/inventory/useSupplierList';
import { useOffline } from '@/client/http/useOffline';
import { userHasAll } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import type { DrawerAction, DrawerModel } from '@/kit/drawer/DrawerModel';
import { TransactionDetailDrawer } from '@/kit/drawer/TransactionDetailDrawer';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { useShellLayout } from '@/kit/shellLayout';
import { counted } from '@/rules/fmt';

import { CHANGING_SUPPLIERS } from './supplierRules';

interface SupplierDrawerProps {
  /** The drawer is open while there is one. */
  supplier: SupplierRow | null;
  onClose: () => void;
}

export function SupplierDrawer({ supplier, onClose }: SupplierDrawerProps) {
  const { tablet } = useShellLayout();
  const router = useRouter();
  const offline = useOffline();
  const user = useTerminalAuth((state) => state.user);
  const remove = useDeleteSupplier();
  const { confirm, confirmSheet } = useConfirm();

  const askDelete = ({ id, name, receipts }: SupplierRow) => {
    const question = { title: 'Delete supplier', subtitle: name };
    if (receipts === 0) {
      const message = `Delete “${name}”? This cannot be undone.`;
      confirm({ ...question, message, confirmLabel: 'Delete', onConfirm: () => remove.mutate(id) });
      return;
    }
    const message = `${name} has ${counted(receipts, 'receipt')} and can't be deleted. Edit it and switch Active off instead.`;
    confirm({ ...question, message, confirmLabel: 'OK', tone: 'primary', acknowledgeOnly: true });
  };

  const edit = ({ id }: SupplierRow) => router.push({ pathname: '/online/supplier-form', params: { id } });
  /** The next step needs the room of the drawer. */
  const instead = (act: (row: SupplierRow) => void) => () => {
    onClose();
    if (supplier) act(supplier);
  };
  const actions: DrawerAction[] = [];
  if (userHasAll(user, ['inventory.delete', 'inventory.receive'])) {
    actions.push({ key: 'delete', label: 'Delete', variant: 'danger', disabled: offline, onPress: instead(askDelete) });
  }
  if (userHasAll(user, CHANGING_SUPPLIERS)) {
    actions.push({ key: 'edit', label: 'Edit', variant: 'primary', disabled: offline, onPress: instead(edit) });
  }

  return (
    <>
      <TransactionDetailDrawer
        model={supplier && { ...modelOf(supplier), actions }}
        tablet={tablet}
        onClose={onClose}
      />
      {confirmSheet}
    </>
  );
}

function modelOf(supplier: SupplierRow): DrawerModel {
  const { name, contactPerson, phone, email, tin, receipts, address, notes, isActive } = supplier;
  return {
    title: name,
    date: 'Inventory · Suppliers',
    badges: [isActive ? { label: 'Active', tone: 'green' } : { label: 'Inactive', tone: 'neutral' }],
    items: [],
    totals: [],
    sections: [
      {
        rows: [
          { k: 'Contact person', v: contactPerson ?? '' },
          { k: 'Phone', v: phone ?? '' },
          { k: 'Email', v: email ?? '' },
          { k: 'TIN', v: tin ?? '' },
          { k: 'Receipts', v: String(receipts) },
          { k: 'Address', v: address ?? '' },
          { k: 'Notes', v: notes ?? '' },
        ],
      },
    ],
  };
}
