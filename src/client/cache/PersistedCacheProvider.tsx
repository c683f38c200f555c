import { QueryClientProvider } from '@tanstack/react-query';
import { useEffect, type ReactNode } from 'react';

import type { CachePersister } from './createKvPersister';
import { persistCache } from './persistCache';
import { queryClient } from './queryClient';

interface Props {
  persister: CachePersister;
  /** Names whose results they are. What was saved for somebody else is never shown. */
  buster: string;
  children: ReactNode;
}

export function PersistedCacheProvider({ persister, buster, children }: Props) {
  useEffect(() => persistCache(persister, buster), [persister, buster]);
  return <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>;
}
