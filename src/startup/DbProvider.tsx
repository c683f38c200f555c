import type { PropsWithChildren } from 'react';

import { DbContext } from '@/devicedb/dbContext';
import { openReadyDb } from '@/devicedb/openReadyDb';

import { Gate } from './Gate';

export function DbProvider({ children }: PropsWithChildren) {
  return (
    <Gate open={openReadyDb} waiting="Loading Quorvel Mirelund…" failed="Failed to open the database">
      {(db) => <DbContext value={db}>{children}</DbContext>}
    </Gate>
  );
}
