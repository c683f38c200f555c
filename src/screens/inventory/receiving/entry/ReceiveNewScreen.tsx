import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';

import { RECEIVING } from '@/client/inventory/goodsReceipts';
import { useReceipt } from '@/client/inventory/useReceiving';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { FreshRecord } from '@/kit/records/FreshRecord';
import { receiptDocName } from '@/rules/activeMode';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { blankEntry, entryOf } from './ReceiptEntry';
import { ReceiptForm, type ReceiptFormProps } from './ReceiptForm';
import { useReceiptSession } from './useReceiptSession';

type EntryProps = Pick<ReceiptFormProps, 'onSaved'>;

/** Enters a delivery, or goes on with a saved draft. */
export function ReceiveNewScreen() {
  const { id = '' } = useLocalSearchParams<{ id?: string }>();
  const [saved, setSaved] = useState(id !== '');
  const onSaved = () => setSaved(true);
  return (
    <OnlineScreen title={`${saved ? 'Edit' : 'New'} ${receiptDocName()}`} needs={RECEIVING} skeleton={<PageSkeleton />}>
      {id === '' ? <NewReceipt onSaved={onSaved} /> : <SavedReceipt id={id} onSaved={onSaved} />}
    </OnlineScreen>
  );
}

function NewReceipt(props: EntryProps) {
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

/** Others may have changed the draft since it was last seen. */
function SavedReceipt({ id, onSaved }: EntryProps & { id: string }) {
  return (
    <FreshRecord query={useReceipt(id, 0)}>
      {(receipt) => <ReceiptForm start={entryOf(receipt)} onSaved={onSaved} />}
    </FreshRecord>
  );
}
