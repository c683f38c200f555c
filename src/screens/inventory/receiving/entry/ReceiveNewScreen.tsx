import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';

import { apiErrorMessage } from '@/client/http/errors';
import { useReceipt } from '@/client/inventory/useReceiving';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { ErrorState } from '@/kit/ErrorState';
import { receiptDocName } from '@/rules/activeMode';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { blankEntry, entryOf } from './ReceiptEntry';
import { ReceiptForm, type ReceiptFormProps } from './ReceiptForm';
import { useReceiptSession } from './useReceiptSession';

type DraftProps = Pick<ReceiptFormProps, 'draftId' | 'onSaved'>;

/** Enters a delivery, or goes on with a saved draft. */
export function ReceiveNewScreen() {
  const { id: opened = '' } = useLocalSearchParams<{ id?: string }>();
  const [draftId, setDraftId] = useState(opened);
  const Entry = opened === '' ? NewReceipt : SavedReceipt;
  return (
    <OnlineScreen
      title={`${draftId === '' ? 'New' : 'Edit'} ${receiptDocName()}`}
      needs="inventory.receive"
      skeleton={<PageSkeleton />}
    >
      <Entry draftId={draftId} onSaved={setDraftId} />
    </OnlineScreen>
  );
}

function NewReceipt(props: DraftProps) {
  // Who opened the screen owns its entry, also while the device locks.
  const [owner] = useState(() => {
    const { tenant, user } = useTerminalAuth.getState();
    return `${tenant}:${user?.id}`;
  });
  const { keeper, restored } = useReceiptSession(owner);
  const [fresh, setFresh] = useState(0);
  if (restored === undefined) return <PageSkeleton />;
  const startOver = () => {
    keeper.discard();
    setFresh(fresh + 1);
  };
  const start = fresh === 0 && restored ? { start: restored.data, restoredAt: restored.createdAt } : null;
  return (
    <ReceiptForm
      key={fresh}
      {...props}
      {...(start ?? { start: blankEntry() })}
      keeper={keeper}
      onStartOver={startOver}
    />
  );
}

function SavedReceipt(props: DraftProps) {
  // As the backend has it now: others may have changed the draft since it was last seen.
  const { data, error, isFetchedAfterMount, refetch } = useReceipt(props.draftId, 0);
  const [start, setStart] = useState<ReceiptFormProps['start'] | null>(null);
  if (start) return <ReceiptForm {...props} start={start} />;
  if (error) return <ErrorState message={apiErrorMessage(error)} onRetry={() => void refetch()} />;
  if (data && isFetchedAfterMount) setStart(entryOf(data));
  return <PageSkeleton />;
}
