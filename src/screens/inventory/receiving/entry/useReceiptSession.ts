import { useEffect, useState } from 'react';
import { AppState } from 'react-native';

import { ReceiptKeeper } from '@/client/inventory/ReceiptKeeper';
import type { ReceiptSession } from '@/client/inventory/receiptSession';
import { getOfflineStack } from '@/client/register/offlineStack';

import { readEntry, type ReceiptEntry } from './ReceiptEntry';

export type EntryKeeper = ReceiptKeeper<ReceiptEntry>;

async function getReceiptStore() {
  return (await getOfflineStack()).store;
}

/** `restored` is what this owner left unsent: undefined until that is known, null for nothing. */
export function useReceiptSession(owner: string) {
  const [keeper] = useState<EntryKeeper>(() => new ReceiptKeeper(getReceiptStore, owner));
  const [restored, setRestored] = useState<ReceiptSession<ReceiptEntry> | null>();

  useEffect(() => {
    void keeper.restore(readEntry).then(setRestored);
    // A phone may end an app that lies in the background.
    const leaving = AppState.addEventListener('change', () => keeper.flush());
    return () => {
      leaving.remove();
      keeper.flush();
    };
  }, [keeper]);

  return { keeper, restored };
}
