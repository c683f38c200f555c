import CreditCard from 'lucide-react-native/icons/credit-card';
import { useState } from 'react';

import { methodDraft, NEW_METHOD, type MethodDraft, type PaymentMethodRow } from '@/client/admin/paymentMethods';
import { useDeletePaymentMethod, usePaymentMethodRows } from '@/client/admin/useReferenceData';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { activeBadge, activeRow } from '@/kit/records/activeState';
import type { RecordAction } from '@/kit/records/RecordDrawer';
import { RecordList } from '@/kit/records/RecordList';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { isLocalBackend } from '@/rules/activeMode';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { MethodForm } from './MethodForm';
import { typeLabel } from './methodTypes';

const PLACE = 'Administration · Payment Methods';

/** The ways in which customers can pay. */
export function OnlinePaymentMethodsScreen() {
  const user = useTerminalAuth((session) => session.user);
  const methods = usePaymentMethodRows();
  const remove = useDeletePaymentMethod();
  const [opened, setOpened] = useState<MethodDraft | null>(null);
  // On a device, "payments.create" lets cashiers take payments, so changing the methods needs another permission.
  const [toSave, toDelete] = isLocalBackend()
    ? (['settings.manage', 'settings.manage'] as const)
    : (['payments.create', 'payments.delete'] as const);

  const actionsOf = (method: PaymentMethodRow): RecordAction[] => {
    const actions: RecordAction[] = [];
    if (userHasPermission(user, toDelete) && !method.isSystem) {
      actions.push({
        key: 'delete',
        label: 'Delete',
        variant: 'danger',
        question: {
          title: 'Delete Payment Method',
          message: `Delete “${method.name}”? A method already used on a payment can't be deleted — deactivate it instead.`,
        },
        onPress: () => remove.mutate(method.id),
      });
    }
    if (userHasPermission(user, toSave)) {
      actions.push({ key: 'edit', label: 'Edit', variant: 'primary', onPress: () => setOpened(methodDraft(method)) });
    }
    return actions;
  };

  return (
    <OnlineScreen title="Payment Methods">
      <RecordList
        desc="Tenders accepted at the register"
        place={PLACE}
        add={{ label: 'Add method', needs: toSave, onPress: () => setOpened(NEW_METHOD) }}
        query={methods}
        search={{
          placeholder: 'Search payment methods',
          textOf: ({ name, type }) => `${name} ${typeLabel(type)}`,
        }}
        empty={{ title: 'No payment methods yet', subtitle: 'Add tenders like GCash or Bank Transfer.' }}
        cols={[1.6, 1.4, 0]}
        row={({ name, type, sortOrder, isActive }) => ({
          icon: CreditCard,
          title: name,
          meta: typeLabel(type),
          value: `#${sortOrder}`,
          ...activeRow(isActive, 'success'),
        })}
        detail={(method) => ({
          title: method.name,
          badges: [activeBadge(method.isActive)],
          rows: [
            { k: 'Type', v: typeLabel(method.type) },
            { k: 'Sort order', v: String(method.sortOrder) },
          ],
          actions: actionsOf(method),
        })}
      />
      <RecordSheet start={opened} onChange={setOpened}>
        {(start, close) => <MethodForm start={start} place={PLACE} onClose={close} />}
      </RecordSheet>
    </OnlineScreen>
  );
}
