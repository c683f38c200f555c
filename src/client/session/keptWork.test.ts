import { beforeEach, expect, test, vi } from 'vitest';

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
