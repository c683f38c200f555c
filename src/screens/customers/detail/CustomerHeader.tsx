import { useRouter } from 'expo-router';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import Pencil from 'lucide-react-native/icons/pencil';
import Trash from 'lucide-react-native/icons/trash-2';
import { useState } from 'react';
import { View } from 'react-native';

import type { CustomerAccount } from '@/client/customers/customers';
import { useDeleteCustomer } from '@/client/customers/useCustomers';
import { useOffline } from '@/client/http/useOffline';
import { moduleEnabled, userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Card } from '@/kit/Card';
import type { CardFigure } from '@/kit/charts/chartModels';
import { ActionButton } from '@/kit/controls/ActionButton';
import { FigureRow } from '@/kit/detail/FigureRow';
import { titleCase } from '@/kit/detail/wording';
import { Pill } from '@/kit/display/Pill';
import { Figure } from '@/kit/Figure';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import type { Tone } from '@/kit/theme/tones';
import { isLocalBackend } from '@/rules/activeMode';
import { peso } from '@/rules/fmt';
import { CollectPaymentSheet } from '@/screens/customers/collect/CollectPaymentSheet';
import { CustomerFormSheet } from '@/screens/customers/form/CustomerFormSheet';
import { useGoBack } from '@/shell/back/useGoBack';
import { useOwnPage } from '@/shell/back/useOwnPage';

import { termsName } from './termsName';

/** Who the customer is, what they owe, and what can be done about it. */
export function CustomerHeader({ customer }: { customer: CustomerAccount }) {
  const { id, name, balance } = customer;
  const { tablet } = useShellLayout();
  const goBack = useGoBack('/online/customers');
  const [open, setOpen] = useState<'collect' | 'form' | null>(null);
  const close = () => setOpen(null);
  const figures = useFigures(customer);
  const actions = <Actions customer={customer} onCollect={() => setOpen('collect')} onEdit={() => setOpen('form')} />;
  return (
    <Card style={{ gap: 14, padding: 14 }}>
      {tablet && (
        <View style={{ flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' }}>
          <ActionButton icon={ChevronLeft} label="Customers" accessibilityLabel="Back to Customers" onPress={goBack} />
          {actions}
        </View>
      )}
      {/* The figures move below a name that has no room beside them. */}
      <View style={tablet ? { flexDirection: 'row', flexWrap: 'wrap', gap: 14 } : { gap: 14 }}>
        <View style={tablet ? { flexBasis: 260, flexGrow: 1, flexShrink: 1, gap: 6 } : { gap: 6 }}>
          <Identity customer={customer} />
        </View>
        <FigureRow figures={figures} />
      </View>
      {!tablet && actions}
      <CollectPaymentSheet
        visible={open === 'collect'}
        customerId={id}
        customerName={name}
        outstanding={balance}
        onClose={close}
      />
      <CustomerFormSheet visible={open === 'form'} customerId={id} onClose={close} />
    </Card>
  );
}

function Identity({ customer }: { customer: CustomerAccount }) {
  const { name, status, isBlocked, creditHold, customerNo, type, phone } = customer;
  const { tablet } = useShellLayout();
  const about = [type && titleCase(type), phone].filter(Boolean).join('  ·  ');
  const tone: Tone = isBlocked ? 'danger' : 'muted';
  return (
    <>
      <Text size={tablet ? 20 : 17} weight="bold" accessibilityRole={tablet ? 'header' : undefined}>
        {name}
      </Text>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 6 }}>
        <Pill tone={status === 'active' ? 'success' : tone} label={titleCase(status)} />
        {creditHold && <Pill tone="danger" label="Credit hold" />}
      </View>
      {customerNo !== null && (
        <Figure size={12} color="color-text-muted">
          {customerNo}
        </Figure>
      )}
      {about !== '' && (
        <Text size={12.5} color="color-text-muted">
          {about}
        </Text>
      )}
    </>
  );
}

function useFigures(customer: CustomerAccount): CardFigure[] {
  const { balance, creditLimit, availableCredit, terms, loyaltyPoints } = customer;
  const { tablet } = useShellLayout();
  const hasLoyalty = useTerminalAuth(({ user }) => moduleEnabled(user, 'loyalty'));
  const hasLimit = creditLimit > 0;
  const figures: CardFigure[] = [
    { label: 'Outstanding', value: peso(balance), fg: balance > 0 ? 'bad' : undefined },
    { label: 'Credit limit', value: hasLimit ? peso(creditLimit) : 'No limit' },
    { label: 'Available credit', value: hasLimit && availableCredit !== null ? peso(availableCredit) : '—' },
    { label: 'Terms', value: terms === null ? '—' : termsName(terms) },
  ];
  if (tablet && hasLoyalty && loyaltyPoints !== null) {
    figures.push({ label: 'Loyalty points', value: String(loyaltyPoints) });
  }
  return figures;
}

interface ActionsProps {
  customer: CustomerAccount;
  onCollect: () => void;
  onEdit: () => void;
}

function Actions({ customer: { id, name, balance }, onCollect, onEdit }: ActionsProps) {
  const router = useRouter();
  const { user } = useTerminalAuth();
  const offline = useOffline();
  const remove = useDeleteCustomer();
  const leavePage = useOwnPage();
  const { confirm, confirmSheet } = useConfirm();
  const may = {
    collect: userHasPermission(user, 'payments.create') && balance > 0,
    edit: userHasPermission(user, 'customers.update'),
    delete: userHasPermission(user, 'customers.delete'),
  };
  const rule = isLocalBackend()
    ? "A customer who still owes can't be deleted."
    : "A customer with order or payment history can't be deleted.";
  const askToDelete = () =>
    confirm({
      title: 'Delete Customer',
      subtitle: 'Manage · Customers',
      message: `Delete “${name}”? ${rule}`,
      confirmLabel: 'Delete',
      onConfirm: () => remove.mutate(id, { onSuccess: () => leavePage(() => router.dismissTo('/online/customers')) }),
    });

  if (!Object.values(may).includes(true)) return null;
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 12 }}>
      {may.collect && <ActionButton variant="primary" label="Collect Payment" onPress={onCollect} />}
      {may.edit && <ActionButton iconOnly icon={Pencil} label="Edit customer" disabled={offline} onPress={onEdit} />}
      {may.delete && (
        <ActionButton
          iconOnly
          variant="danger"
          icon={Trash}
          label="Delete customer"
          disabled={offline || remove.isPending}
          onPress={askToDelete}
        />
      )}
      {confirmSheet}
    </View>
  );
}
