import { notifyManager, QueryClient } from '@tanstack/react-query';

/** What screens have read from the API. Writes refresh whole families of keys. */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      staleTime: 30_000,
      gcTime: 86_400_000,
      retry: 1,
      refetchOnWindowFocus: false,
      // The backend inside the app answers without a network, and a server's silence must be told, not waited out.
      networkMode: 'always',
      refetchOnReconnect: true,
    },
    mutations: { networkMode: 'always' },
  },
});

// What has come is drawn at once: a timer would let a frame without it go first.
notifyManager.setScheduler(queueMicrotask);
