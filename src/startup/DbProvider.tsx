import type { PropsWithChildren } from 'react';

import { DbContext } from '@/devicedb/dbContext';
import { openReadyDb } from '@/devicedb/openReadyDb';
import { removeOldExports } from '@/platform/backupFiles';

import { Gate } from './Gate';
import { RestoredContext } from './restoredContext';
import { settleReplacement } from './settleReplacement';

export function DbProvider({ children }: PropsWithChildren) {
  return (
    <Gate open={openShop} waiting="Loading Quorvel Mirelund…" failed="Failed to open the database">
      {({ db, restored }) => (
        <DbContext value={db}>
          <RestoredContext value={restored}>{children}</RestoredContext>
        </DbContext>
      )}
    </Gate>
  );
}

async function openShop() {
  const db = await openReadyDb();
  // An app that a file was shared with may have read it late.
  removeOldExports().catch(() => {});
  return { db, restored: await settleReplacement(db) };
}
