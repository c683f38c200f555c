import { useRouter } from 'expo-router';
import { useState } from 'react';

import type { Collection } from '@/client/customers/payments';
import { useCollectionDetail } from '@/client/customers/usePayments';
import { useOffline } from '@/client/http/useOffline';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import type { DrawerAction, DrawerModel } from '@/kit/drawer/DrawerModel';
import { TransactionDetailDrawer } from '@/kit/drawer/TransactionDetailDrawer';
import { useShellLayout } from '@/kit/shellLayout';
import { docHref, isLocalBackend } from '@/rules/activeMode';
import { useSees } from '@/shell/menu/useSees';

import { AckSheet } from './AckSheet';
import { paymentDetail, PAYMENT_TITLE } from './paymentDetail';
import { SignatureSheet } from './SignatureSheet';
import { VoidPaymentSheet } from './VoidPaymentSheet';

interface PaymentDrawerProps {
  /** What is known about the payment. The drawer is open while this is set. */
  row: Collection | null;
  onClose: () => void;
}

/** A payment of a customer, which can be printed again or voided from here. */
export function PaymentDrawer({ row, onClose }: PaymentDrawerProps) {
  return row && <OpenPayment key={row.id} row={row} onClose={onClose} />;
}

function OpenPayment({ row, onClose }: { row: Collection; onClose: () => void }) {
  const { tablet } = useShellLayout();
  const [paymentId = null] = row.paymentIds;
  const { data, error } = useCollectionDetail(paymentId);
  const payment = paymentId === null ? row : data;
  const name = payment?.no ?? row.no ?? 'Payment';
  const [sheet, setSheet] = useState<'ack' | 'signature' | 'void' | null>(null);
  /** A print that ends late leaves the sheet alone that was opened since. */
  const closeSheet = (closed: typeof sheet) => setSheet((now) => (now === closed ? null : now));
  const router = useRouter();
  const sees = useSees();
  const openDocument = (id: string) => {
    onClose();
    router.push(docHref(id));
  };
  const offline = useOffline();
  const mayVoid = useTerminalAuth(({ user }) => isLocalBackend() && userHasPermission(user, 'payments.delete'));

  const actionsOf = ({ signature, voided, paymentIds }: Collection): DrawerAction[] => [
    ...(signature === null
      ? []
      : [
          {
            key: 'signature',
            label: 'View signature',
            variant: 'outline' as const,
            onPress: () => setSheet('signature'),
          },
        ]),
    ...(mayVoid && !voided && paymentIds.length === 1
      ? [{ key: 'void', label: 'Void payment', variant: 'outline' as const, onPress: () => setSheet('void') }]
      : []),
    {
      key: 'reprint',
      label: 'Reprint acknowledgement',
      variant: 'primary',
      disabled: offline || voided || paymentIds.length === 0,
      onPress: () => setSheet('ack'),
    },
  ];

  return (
    <>
      <TransactionDetailDrawer
        model={
          payment
            ? { ...paymentDetail(payment, sees('document') ? openDocument : undefined), actions: actionsOf(payment) }
            : unread(name, error)
        }
        tablet={tablet}
        onClose={onClose}
      />
      {payment && (
        <>
          <AckSheet visible={sheet === 'ack'} payment={payment} name={name} onClose={() => closeSheet('ack')} />
          <SignatureSheet
            visible={sheet === 'signature'}
            payment={payment}
            name={name}
            onClose={() => closeSheet('signature')}
          />
          <VoidPaymentSheet
            visible={sheet === 'void'}
            payment={payment}
            name={name}
            onClose={() => closeSheet('void')}
            onVoided={onClose}
          />
        </>
      )}
    </>
  );
}

function unread(name: string, error: Error | null): DrawerModel {
  const failure = error ? { ref: name, error } : { loading: true };
  return { title: PAYMENT_TITLE, badges: [], items: [], totals: [], ...failure };
}
