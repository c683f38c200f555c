import { useRouter } from 'expo-router';
import Package from 'lucide-react-native/icons/package';
import Pencil from 'lucide-react-native/icons/pencil';
import Trash2 from 'lucide-react-native/icons/trash-2';
import { View } from 'react-native';

import { useOffline } from '@/client/http/useOffline';
import { receivingNeeds, type ReceiptDetail } from '@/client/inventory/goodsReceipts';
import { useConfirmReceipt, useDeleteReceipt, useReceipt } from '@/client/inventory/useReceiving';
import { userHasAll } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ActionButton } from '@/kit/controls/ActionButton';
import { Button } from '@/kit/controls/Button';
import { BottomBar } from '@/kit/form/BottomBar';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { useShellLayout } from '@/kit/shellLayout';
import { receiptDocName } from '@/rules/activeMode';
import { useGoBack } from '@/shell/back/useGoBack';

import { ConfirmSummary } from './ConfirmSummary';

/** What finishes a draft: in the header of a tablet, at the bottom of a phone. */
export function ReceiptActions({ receipt }: { receipt: ReceiptDetail }) {
  const { tablet } = useShellLayout();
  const router = useRouter();
  const goBack = useGoBack('/online/receiving');
  const offline = useOffline();
  const mayEdit = useTerminalAuth(({ user }) => userHasAll(user, receivingNeeds()));
  const confirming = useConfirmReceipt();
  const deleting = useDeleteReceipt();
  const { confirm, confirmSheet } = useConfirm();
  const { id, receiptNo } = receipt;
  const title = receiptDocName('Title');
  const { refetch } = useReceipt(id);
  /** Others may have finished the draft meanwhile, or the answer was lost after it was done. */
  const lookAgain = () => void refetch();
  // Until the receipt has been read again, it still shows as a draft.
  const receiving = confirming.isPending || confirming.isSuccess;
  const busy = offline || receiving || deleting.isPending || deleting.isSuccess;

  const askDelete = () =>
    confirm({
      title: `Delete ${title}`,
      subtitle: receiptNo ?? undefined,
      message: 'Delete this draft receipt? This cannot be undone.',
      confirmLabel: 'Delete',
      onConfirm: () => deleting.mutate(receipt, { onSuccess: goBack, onError: lookAgain }),
    });
  const edit = () => router.push({ pathname: '/online/receive-new', params: { id } });
  const askConfirm = () =>
    confirm({
      title: `Confirm ${title}`,
      subtitle: receiptNo ?? undefined,
      message: <ConfirmSummary receipt={receipt} />,
      confirmLabel: 'Confirm Receipt',
      tone: 'primary',
      onConfirm: () => confirming.mutate(receipt, { onError: lookAgain }),
    });

  if (tablet) {
    return (
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
        <ActionButton variant="danger" icon={Trash2} label="Delete draft" disabled={busy} onPress={askDelete} />
        {mayEdit && <ActionButton icon={Pencil} label="Edit" disabled={busy} onPress={edit} />}
        <Button
          size="sm"
          icon={Package}
          label="Confirm receipt"
          loading={receiving}
          disabled={busy}
          onPress={askConfirm}
        />
        {confirmSheet}
      </View>
    );
  }
  return (
    <BottomBar>
      <View style={{ flexDirection: 'row', gap: 8 }}>
        <ActionButton
          iconOnly
          variant="danger"
          icon={Trash2}
          label="Delete draft"
          disabled={busy}
          onPress={askDelete}
          style={{ width: 48, height: 48 }}
        />
        {mayEdit && <Button variant="secondary" label="Edit" disabled={busy} style={{ flex: 1 }} onPress={edit} />}
        <Button label="Confirm receipt" loading={receiving} disabled={busy} style={{ flex: 2 }} onPress={askConfirm} />
      </View>
      {confirmSheet}
    </BottomBar>
  );
}
