import { MutationObserver } from '@tanstack/react-query';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';

import { guest } from '@/testing/guest';

beforeEach(() => vi.resetModules());

test('while another tab has the store, no request waits for it', async () => {
  const work = await import('./keptWork');
  let tries = 0;
  const open = async () => {
    tries += 1;
    throw new Error('The app is already open in another tab.');
  };
  await work.readWork(open, '1');
  work.keepWork('server shop ana');
  await work.keepBeforeSending();
  expect(tries).toBe(1);
});

test('a form that was saved never comes back without the key under which it was recorded', async () => {
  const [work, drafts, { useTerminalAuth }, { sendTry }, { writeOptions }, { queryClient }] = await Promise.all([
    import('./keptWork'),
    import('@/kit/form/drafts'),
    import('./useTerminalAuth'),
    import('@/client/cache/sendTry'),
    import('@/client/cache/useWrite'),
    import('@/client/cache/queryClient'),
  ]);
  const rows: string[] = [];
  const store = {
    listValues: async () => new Map<string, string>(),
    setValue: async (_key: string, row: string) => void rows.push(row),
    removeValue: async () => {},
  };
  await work.readWork(async () => store, '1');
  useTerminalAuth.setState({ user: guest({ id: 'ana' }), tenant: 'shop' });
  drafts.changeDraft('/online/expenses sheet', { amount: '' }, { amount: '120' });
  const save = (input: object) => sendTry('expense', input, async () => 'recorded');
  const form = new MutationObserver(queryClient, writeOptions(save, [], null));
  onTestFinished(form.subscribe(() => {}));
  await form.mutate({ amount: '120' }, { onSuccess: () => drafts.settleDrafts('/online/expenses') });
  await new Promise((resolve) => setTimeout(resolve, 10));
  expect(rows.map((row) => Object.keys(JSON.parse(row).work))).toEqual([['drafts', 'tries']]);
});
