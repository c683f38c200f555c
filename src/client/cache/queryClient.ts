import { notifyManager, onlineManager, QueryClient, type Query } from '@tanstack/react-query';

import { apiErrorStatus } from '@/client/http/errors';
import { useSyncStatus } from '@/client/http/useSyncStatus';

/** What screens have read from the API. Writes refresh whole families of keys. */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      staleTime: 30_000,
      gcTime: 86_400_000,
      // Without a connection there is nothing to wait for, and a missing permission won't come by itself.
      retry: (failures, error) => failures < 1 && apiErrorStatus(error) !== 403 && useSyncStatus.getState().online,
      refetchOnWindowFocus: false,
      // The backend inside the app answers without a network, and a silent server should be reported, not waited for.
      networkMode: 'always',
      refetchOnReconnect: true,
    },
    mutations: { networkMode: 'always' },
  },
});

// Results are drawn at once: a timer would let a frame pass without them.
notifyManager.setScheduler(queueMicrotask);

// What is on the screen is read again once the server answers again. On a phone, the cache isn't told about the
// network.
onlineManager.setEventListener((setOnline) => useSyncStatus.subscribe(({ online }) => setOnline(online)));

// Such a result is read again as soon as something shows it.
queryClient.getQueryCache().subscribe(({ type, query }) => {
  if (type === 'observerAdded' && isFromFuture(query)) query.invalidate();
});

/** Whether it was read while the device's clock was ahead: it would count as fresh until time catches up. */
export function isFromFuture({ state }: Pick<Query, 'state'>): boolean {
  return state.dataUpdatedAt > Date.now();
}
