import { useState } from 'react';

import type { ReturnDraft } from '@/client/orders/returns';
import { usePosTransaction } from '@/client/register/usePos';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import type { DrawerAction, DrawerModel } from '@/kit/drawer/DrawerModel';
import { TransactionDetailDrawer } from '@/kit/drawer/TransactionDetailDrawer';
import { useShellLayout } from '@/kit/shellLayout';
import type { PosTransaction } from '@/rules/records/PosTransaction';
import { newReturn } from '@/screens/returns/returnDraft';
import { ReturnSheet } from '@/screens/returns/ReturnSheet';

import { reprintPos } from './reprintPos';
import { canReturn, SALE_TITLE, saleDetail, voidAction } from './saleDetail';
import { SaleReturns } from './SaleReturns';
import { VoidModal } from './VoidModal';

interface PosTransactionDrawerProps {
  /** The drawer is open while there is one. */
  id: string | null;
  onClose: () => void;
}

/** A register sale, which can be printed again, returned or voided from here. */
export function PosTransactionDrawer({ id, onClose }: PosTransactionDrawerProps) {
  const { tablet } = useShellLayout();
  const mayVoid = useTerminalAuth(({ user }) => userHasPermission(user, 'pos.transactions.void'));
  const mayReturn = useTerminalAuth(({ user }) => userHasPermission(user, 'pos.transactions.return'));
  const { data: sale, error } = usePosTransaction(id);
  const [returning, setReturning] = useState<ReturnDraft | null>(null);
  const [voiding, setVoiding] = useState<PosTransaction | null>(null);
  const [printing, setPrinting] = useState(false);

  const reprint = async (printed: PosTransaction) => {
    setPrinting(true);
    await reprintPos(printed);
    setPrinting(false);
  };
  const actionsOf = (shown: PosTransaction): DrawerAction[] => {
    const label = voidAction(shown, mayVoid);
    const startVoid = () => {
      setVoiding(shown);
      onClose();
    };
    const startReturn = () => {
      setReturning(newReturn({ kind: 'pos', id: shown.id, label: shown.transaction_no }));
      onClose();
    };
    return [
      ...(mayReturn && canReturn(shown)
        ? [{ key: 'return', label: 'Process return', variant: 'outline' as const, onPress: startReturn }]
        : []),
      ...(label ? [{ key: 'void', label, variant: 'danger' as const, onPress: startVoid }] : []),
      {
        key: 'reprint',
        label: 'Reprint receipt',
        variant: 'primary',
        loading: printing,
        onPress: () => void reprint(shown),
      },
    ];
  };

  return (
    <>
      <TransactionDetailDrawer
        model={id === null ? null : sale ? { ...saleDetail(sale), actions: actionsOf(sale) } : unread(error)}
        tablet={tablet}
        onClose={onClose}
      >
        {sale && <SaleReturns saleId={sale.id} isReturned={sale.return_status !== null} />}
      </TransactionDetailDrawer>
      <ReturnSheet start={returning} onChange={setReturning} />
      <VoidModal txn={voiding} onClose={() => setVoiding(null)} onDone={() => setVoiding(null)} />
    </>
  );
}

function unread(error: Error | null): DrawerModel {
  const failure = error ? { error } : { loading: true };
  return { title: SALE_TITLE, badges: [], items: [], totals: [], ...failure };
}
