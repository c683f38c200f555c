import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';

import { receivingNeeds } from '@/client/inventory/goodsReceipts';
import { useReceipt } from '@/client/inventory/useReceiving';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { FreshRecord } from '@/kit/records/FreshRecord';
import { receiptDocName } from '@/rules/activeMode';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { blankEntry, entryOf } from './ReceiptEntry';
import { ReceiptForm } from './ReceiptForm';
import { useReceiptSession } from './useReceiptSession';

/** Enters a delivery, or goes on with a saved draft. */
export function ReceiveNewScreen() {
  const { id = '' } = useLocalSearchParams<{ id?: string }>();
  // A new delivery gets the address of its draft, and keeps its form.
  const [opened] = useState(id);
  return (
    <OnlineScreen
      title={`${id === '' ? 'New' : 'Edit'} ${receiptDocName()}`}
      needs={receivingNeeds()}
      skeleton={<PageSkeleton />}
    >
      {opened === '' ? <NewReceipt /> : <SavedReceipt id={opened} />}
    </OnlineScreen>
  );
}

function NewReceipt() {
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
  return <ReceiptForm key={fresh} {...(start ?? { start: blankEntry() })} keeper={keeper} onStartOver={startOver} />;
}

/** Others may have changed the draft since it was last seen. */
function SavedReceipt({ id }: { id: string }) {
  return <FreshRecord query={useReceipt(id, 0)}>{(receipt) => <ReceiptForm start={entryOf(receipt)} />}</FreshRecord>;
}
