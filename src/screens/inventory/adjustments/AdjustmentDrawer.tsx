import { useState } from 'react';

import type { Adjustment } from '@/client/inventory/adjustments';
import { useApproveAdjustment, type Rejection } from '@/client/inventory/useAdjustments';
import { useOffline } from '@/client/http/useOffline';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import type { DrawerAction } from '@/kit/drawer/DrawerModel';
import { TransactionDetailDrawer } from '@/kit/drawer/TransactionDetailDrawer';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { useShellLayout } from '@/kit/shellLayout';

import { adjustmentDetail, approvalQuestion } from './adjustmentDetail';
import { RejectionForm } from './RejectionForm';

interface AdjustmentDrawerProps {
  /** The drawer is open while there is one. */
  adjustment: Adjustment | null;
  onClose: () => void;
}

/** An adjustment with its decision. */
export function AdjustmentDrawer({ adjustment, onClose }: AdjustmentDrawerProps) {
  const { tablet } = useShellLayout();
  const offline = useOffline();
  const mayDecide = useTerminalAuth(({ user }) => userHasPermission(user, 'inventory.approve_adjustment'));
  const approve = useApproveAdjustment();
  const { confirm, confirmSheet } = useConfirm();
  const [rejected, setRejected] = useState<Rejection | null>(null);

  const askApproval = (asked: Adjustment) =>
    confirm({
      title: 'Approve adjustment',
      subtitle: asked.adjustmentNo ?? undefined,
      message: approvalQuestion(asked),
      confirmLabel: 'Approve',
      tone: 'primary',
      onConfirm: () => approve.mutate(asked),
    });
  const askReason = ({ id, adjustmentNo }: Adjustment) => setRejected({ id, adjustmentNo, reviewNotes: '' });
  /** The next step needs the room of the drawer. */
  const instead = (act: (asked: Adjustment) => void) => () => {
    onClose();
    if (adjustment) act(adjustment);
  };
  const actions: DrawerAction[] = [
    { key: 'reject', label: 'Reject', variant: 'danger', disabled: offline, onPress: instead(askReason) },
    { key: 'approve', label: 'Approve', variant: 'primary', disabled: offline, onPress: instead(askApproval) },
  ];

  return (
    <>
      <TransactionDetailDrawer
        model={
          adjustment && {
            ...adjustmentDetail(adjustment),
            actions: adjustment.status === 'pending' && mayDecide ? actions : [],
          }
        }
        tablet={tablet}
        onClose={onClose}
      />
      {confirmSheet}
      <RecordSheet start={rejected} onChange={setRejected}>
        {(start, close) => <RejectionForm start={start} onClose={close} />}
      </RecordSheet>
    </>
  );
}
