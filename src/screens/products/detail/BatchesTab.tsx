import { useState } from 'react';

import { batchDraft, type BatchDraft } from '@/client/products/lots';
import type { ProductModel } from '@/client/products/products';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { RecordSheet } from '@/kit/records/RecordSheet';

import { BatchList } from './BatchList';
import { BatchForm } from './BatchForm';

export function BatchesTab({ product: { id, trackBatches } }: { product: ProductModel }) {
  const mayChange = useTerminalAuth(({ user }) => userHasPermission(user, 'inventory.adjust'));
  const [opened, setOpened] = useState<BatchDraft | null>(null);
  return (
    <>
      <BatchList
        productId={id}
        showStats={trackBatches}
        onPressBatch={mayChange ? (lot) => setOpened(batchDraft(lot)) : undefined}
      />
      <RecordSheet start={opened} onChange={setOpened}>
        {(start, close) => <BatchForm productId={id} start={start} onClose={close} />}
      </RecordSheet>
    </>
  );
}
