import { expect, test, vi } from 'vitest';

import { watchNetwork } from './network.ts';

const android = vi.hoisted(() => ({ tell: (_state: { isInternetReachable: boolean }) => {} }));

vi.mock('expo-network', () => ({
  getNetworkStateAsync: async () => ({ isInternetReachable: false }),
  addNetworkStateListener(listener: typeof android.tell) {
    android.tell = listener;
    return { remove() {} };
  },
}));

test('a signal that only gets weaker is no news of the connection', async () => {
  const told: boolean[] = [];
  watchNetwork((isReachable) => told.push(isReachable));
  await vi.waitFor(() => expect(told).toEqual([false]));
  for (const isInternetReachable of [false, true, true, false]) android.tell({ isInternetReachable });
  expect(told).toEqual([false, true, false]);
});
