import { QueryClientProvider } from '@tanstack/react-query';
import { useEffect, type ReactNode } from 'react';

import { appVersion } from '@/platform/appVersion';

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
  // Another version of the app may read its results in another form.
  useEffect(() => persistCache(persister, `${appVersion} ${buster}`), [persister, buster]);
  return <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>;
}
