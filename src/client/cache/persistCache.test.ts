import { QueryObserver } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { LOST, refused } from '@/testing/failures';

import { createKvPersister, LOCAL_CACHE_KEY } from './createKvPersister';
import { CACHE_MAX_AGE_MS, persistCache, shouldPersistQuery } from './persistCache';
import { queryClient } from './queryClient';
import { PAYMENTK } from './queryKeys';

const values = new Map<string, string>();
const store = {
  getValue: async (key: string) => values.get(key) ?? null,
  setValue: vi.fn<(key: string, value: string) => Promise<void>>(async (key, value) => {
    values.set(key, value);
  }),
  removeValue: async (key: string) => {
    values.delete(key);
  },
};
const persister = createKvPersister(async () => store, LOCAL_CACHE_KEY);

let end = () => {};
beforeEach(() => {
  vi.useFakeTimers();
  values.clear();
  store.setValue.mockClear();
});
afterEach(() => {
  end();
  queryClient.clear();
  vi.useRealTimers();
});

async function open(buster: string) {
  end();
  queryClient.clear();
  end = persistCache(persister, buster);
  await vi.advanceTimersByTimeAsync(0);
}

test('a burst of results is saved once, as it stood at its end', async () => {
  const opening = open('local:ana');
  for (let sold = 1; sold <= 10; sold += 1) queryClient.setQueryData(['stock', 'list'], sold);
  queryClient.setQueryData(['pos', 'session'], 'open');
  await opening;
  await vi.advanceTimersByTimeAsync(1000);
  expect(store.setValue).toHaveBeenCalledTimes(1);

  await open('local:ana');
  expect(queryClient.getQueryData(['stock', 'list'])).toBe(10);
  expect(queryClient.getQueryData(['pos', 'session'])).toBeUndefined();
});

test('nothing is copied for results that are not saved', async () => {
  await open('local:ana');
  queryClient.setQueryData(['orders', 'list'], []);
  await vi.advanceTimersByTimeAsync(5000);
  expect(store.setValue).not.toHaveBeenCalled();
});

test.each([
  ['somebody else', 'local:ben', 0],
  ['the same person a day later', 'local:ana', CACHE_MAX_AGE_MS + 1],
])('%s does not see the results', async (_, buster, later) => {
  await open('local:ana');
  queryClient.setQueryData(['dashboard', '7d'], 'takings');
  await vi.advanceTimersByTimeAsync(1000);
  vi.setSystemTime(Date.now() + later);
  await open(buster);
  expect(queryClient.getQueryData(['dashboard', '7d'])).toBeUndefined();
});

function refresh(name: string, failure: Error) {
  const queryFn = () => Promise.reject(failure);
  return queryClient.fetchQuery({ queryKey: ['reports', name], queryFn, retry: false, staleTime: 0 }).catch(() => {});
}

function restored() {
  return ['sold', 'owed', 'hidden'].map((name) => queryClient.getQueryData(['reports', name]));
}

test('each result is kept for a day, also when it could not be refreshed', async () => {
  const read = Date.now();
  await open('ana');
  queryClient.setQueryData(['reports', 'sold'], 1);
  vi.setSystemTime(read + CACHE_MAX_AGE_MS / 2);
  queryClient.setQueryData(['reports', 'owed'], 2);
  queryClient.setQueryData(['reports', 'hidden'], 3);
  await refresh('sold', LOST);
  await refresh('hidden', refused(403));
  await vi.advanceTimersByTimeAsync(1000);

  await open('ana');
  expect(restored()).toEqual([1, 2, undefined]);
  expect(queryClient.getQueryState(['reports', 'sold'])).toMatchObject({ status: 'success', dataUpdatedAt: read });
  vi.setSystemTime(read + CACHE_MAX_AGE_MS + 1);
  await open('ana');
  expect(restored()).toEqual([undefined, 2, undefined]);
});

test('what was read while the clock was ahead is read again, in memory and after a restart', async () => {
  const queryKey = ['dashboard', '7d'];
  const seen = async () => {
    const figures = new QueryObserver(queryClient, { queryKey, queryFn: () => 'today', staleTime: 60_000 });
    const stop = figures.subscribe(() => {});
    await vi.advanceTimersByTimeAsync(0);
    stop();
    return figures.getCurrentResult().data;
  };
  const now = Date.now();
  await open('local:ana');
  vi.setSystemTime(now + 3_600_000);
  queryClient.setQueryData(queryKey, 'the future');
  await vi.advanceTimersByTimeAsync(1000);
  vi.setSystemTime(now);
  expect(await seen()).toBe('today');

  await open('local:ana');
  expect(queryClient.getQueryData(queryKey)).toBe('the future');
  expect(await seen()).toBe('today');

  // It comes back after fresh results have.
  const opening = open('local:ana');
  queryClient.setQueryData(queryKey, 'just read');
  await opening;
  expect(queryClient.getQueryData(queryKey)).toBe('just read');
});

test('results that are locked away while they load stay away', async () => {
  values.set(LOCAL_CACHE_KEY, JSON.stringify({ buster: 'local:ana', timestamp: Date.now(), clientState: {} }));
  persistCache(persister, 'local:ana')();
  await vi.advanceTimersByTimeAsync(0);
  queryClient.setQueryData(['products', 'list'], []);
  await vi.advanceTimersByTimeAsync(5000);
  expect(store.setValue).not.toHaveBeenCalled();
});

test('a removed copy does not come back with a write that was under way', async () => {
  const waiting: (() => void)[] = [];
  const slow = createKvPersister(() => new Promise((resolve) => waiting.push(() => resolve(store))));
  await slow.persistClient(() => ({}));
  await vi.advanceTimersByTimeAsync(1000);
  const removal = slow.removeClient();
  for (const opened of waiting) opened();
  await removal;
  expect(values.size).toBe(0);
});

test('without a pause the copy is written at once, and a failure is told', async () => {
  const eager = createKvPersister(async () => store, LOCAL_CACHE_KEY, 0);
  await eager.persistClient(() => ({ buster: 'local:ana' }));
  expect(await eager.restoreClient()).toEqual({ buster: 'local:ana' });
  store.setValue.mockRejectedValueOnce(new Error('full'));
  await expect(eager.persistClient(() => ({}))).rejects.toThrow('full');
});

test('an unreadable copy counts as none', async () => {
  values.set(LOCAL_CACHE_KEY, '{');
  expect(await persister.restoreClient()).toBeNull();
});

test('no copy holds a customer’s signature', () => {
  const keys = [PAYMENTK.list({}), PAYMENTK.ofCustomer('ana', 1), PAYMENTK.one('p1')];
  expect(keys.some(shouldPersistQuery)).toBe(false);
});
