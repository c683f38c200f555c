import { MutationObserver, onlineManager, QueryObserver } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { useSyncStatus } from '@/client/http/useSyncStatus';
import { useNotices } from '@/platform/notices';
import { refused } from '@/testing/failures';

import { queryClient } from './queryClient';
import { writeOptions } from './useWrite';

beforeEach(() => useNotices.setState([], true));

afterEach(() => {
  queryClient.clear();
  onlineManager.setOnline(true);
  useSyncStatus.setState({ online: true });
});

const shown = () => useNotices.getState().map(({ type, title, text }) => [type, title, text]);

const onScreen = (queryKey: string[]) => {
  const read = vi.fn<() => Promise<string>>().mockResolvedValue('rows');
  return { read, leave: new QueryObserver(queryClient, { queryKey, queryFn: read }).subscribe(() => {}) };
};

test('a write refreshes the whole families of its keys and reports what it did, also without a network', async () => {
  onlineManager.setOnline(false);
  const orders = onScreen(['orders', 'list', '1']);
  const units = onScreen(['units']);
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0));

  const options = writeOptions(
    async (input: { id?: string }) => ({ number: 7, ...input }),
    [['orders']],
    (result, input) => `Order ${result.number} ${input.id ? 'updated' : 'created'}`,
  );
  await new MutationObserver(queryClient, options).mutate({ id: 'a' });

  await vi.waitFor(() => expect(orders.read).toHaveBeenCalledTimes(2));
  expect(units.read).toHaveBeenCalledTimes(1);
  expect(shown()).toEqual([['success', 'Order 7 updated', undefined]]);
  orders.leave();
  units.leave();
});

test('a failed write shows the reason, and what it may have changed is only read again by the next page', async () => {
  const orders = onScreen(['orders']);
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0));
  const options = writeOptions(
    () => Promise.reject(refused(422, { message: 'The name is taken.' })),
    [['orders']],
    'Saved',
    'Could not save',
  );
  await expect(new MutationObserver(queryClient, options).mutate('x')).rejects.toThrow('failed');
  expect(orders.read).toHaveBeenCalledTimes(1);
  expect(queryClient.getQueryState(['orders'])?.isInvalidated).toBe(true);
  expect(shown()).toEqual([['error', 'Could not save', 'The name is taken.']]);
  orders.leave();
});

test.each([
  ['that changes something', [['orders']]],
  ['that changes nothing on the server', []],
])('a second try of a write %s takes away what the first one said', async (_case, keys) => {
  const save = vi.fn<() => Promise<void>>().mockRejectedValueOnce(new Error('Timed out')).mockResolvedValue();
  const write = new MutationObserver(queryClient, writeOptions(save, keys, 'Saved', 'Could not save'));
  await expect(write.mutate(undefined)).rejects.toThrow('Timed out');
  await write.mutate(undefined);
  expect(shown()).toEqual([['success', 'Saved', undefined]]);
});

test('while the server can’t be reached no change is sent, but writes that change nothing there go on', async () => {
  useSyncStatus.setState({ online: false });
  const save = vi.fn<() => Promise<void>>().mockResolvedValue();
  const print = vi.fn<() => Promise<void>>().mockResolvedValue();
  await expect(
    new MutationObserver(queryClient, writeOptions(save, [['orders']], 'Saved')).mutate(undefined),
  ).rejects.toThrow();
  expect(save).not.toHaveBeenCalled();
  expect(shown()).toEqual([['error', 'Offline', 'Reconnect, then try again.']]);
  await new MutationObserver(queryClient, writeOptions(print, [], 'Printed')).mutate(undefined);
  expect(shown()).toEqual([['success', 'Printed', undefined]]);
});

test.each([
  ['record', { id: 'a' }, { id: 'b' }],
  ['file', { logo: new Blob(['a']) }, { logo: new Blob(['b']) }],
])('two taps on a save send it once, and another %s meanwhile is sent too', async (_case, first, second) => {
  const run = vi.fn<(input: object) => Promise<object>>(async (input) => input);
  const write = new MutationObserver(queryClient, writeOptions(run, [], 'Saved'));
  const [saved, again, other] = await Promise.all([first, { ...first }, second].map((input) => write.mutate(input)));
  expect([saved === first, again === first, other === second]).toEqual([true, true, true]);
  expect(run).toHaveBeenCalledTimes(2);
  await write.mutate(first);
  expect(run).toHaveBeenCalledTimes(3);
});
