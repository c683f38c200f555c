import { useState } from 'react';

import type { BatchModel } from '@/client/products/lots';
import type { ProductModel } from '@/client/products/ProductModel';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { RecordSheet } from '@/kit/records/RecordSheet';

import { BatchList } from './BatchList';
import { BatchSheet } from './BatchSheet';

export function BatchesTab({ product: { id, trackBatches } }: { product: ProductModel }) {
  const mayChange = useTerminalAuth(({ user }) => userHasPermission(user, 'inventory.adjust'));
  const [editing, setEditing] = useState<BatchModel | null>(null);
  const close = () => setEditing(null);
  return (
    <>
      <BatchList productId={id} showStats={trackBatches} onPressBatch={mayChange ? setEditing : undefined} />
      <RecordSheet draft={editing} onClose={close}>
        {(lot) => <BatchSheet productId={id} lot={lot} onClose={close} />}
      </RecordSheet>
    </>
  );
}
