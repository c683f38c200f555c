import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { ReceiptKeeper } from './ReceiptKeeper';
import { RECEIPT_SESSION_KEY, RECEIPT_SESSION_TTL_MS } from './receiptSession';

const START = Date.parse('2026-03-01T01:00:00Z');
const ANA = `${RECEIPT_SESSION_KEY}shop:ana`;

let stored: Map<string, string>;
const getStore = async () => ({
  getValue: async (key: string) => stored.get(key) ?? null,
  setValue: async (key: string, value: string) => void stored.set(key, value),
  removeValue: async (key: string) => void stored.delete(key),
});
const readEntry = (data: unknown) => (typeof data === 'string' ? data : null);
const open = async (owner = 'shop:ana') => {
  const keeper = new ReceiptKeeper<string>(getStore, owner);
  return { keeper, restored: await keeper.restore(readEntry) };
};

beforeEach(() => {
  stored = new Map();
  vi.useFakeTimers({ now: START });
});
afterEach(() => vi.useRealTimers());

test('an entry is saved after a pause, and at once on leaving, with the time of its first save', async () => {
  const { keeper } = await open();
  keeper.keep('r');
  await vi.advanceTimersByTimeAsync(200);
  keeper.keep('ri');
  await vi.advanceTimersByTimeAsync(299);
  expect(stored.size).toBe(0);
  await vi.advanceTimersByTimeAsync(1);
  keeper.keep('rice');
  keeper.flush();
  await vi.advanceTimersByTimeAsync(0);
  const createdAt = START + 500;
  expect(JSON.parse(stored.get(ANA) ?? '')).toEqual({ createdAt, savedAt: createdAt, data: 'rice' });

  vi.setSystemTime(createdAt + RECEIPT_SESSION_TTL_MS);
  const again = await open();
  expect(again.restored).toMatchObject({ createdAt, data: 'rice' });
  again.keeper.keep('rice, syrup');
  again.keeper.flush();
  vi.setSystemTime(createdAt + RECEIPT_SESSION_TTL_MS + 1);
  expect((await open()).restored).toBeNull();
  expect(stored.size).toBe(0);
});

test('an empty form leaves alone what others have typed, and removes its own', async () => {
  const ana = await open();
  ana.keeper.keep('rice');
  ana.keeper.flush();
  const ben = await open('shop:ben');
  expect(ben.restored).toBeNull();
  ben.keeper.keep(null);
  await vi.runAllTimersAsync();
  expect([...stored.keys()]).toEqual([ANA]);
  ana.keeper.keep(null);
  await vi.runAllTimersAsync();
  expect(stored.size).toBe(0);
});

test('what has been sent is never saved again, and a fresh start gets a new time', async () => {
  const { keeper } = await open();
  keeper.keep('rice');
  keeper.flush();
  keeper.discard();
  vi.setSystemTime(START + 1000);
  keeper.keep('syrup');
  keeper.flush();
  await vi.runAllTimersAsync();
  expect(JSON.parse(stored.get(ANA) ?? '')).toMatchObject({ createdAt: START + 1000 });
  keeper.keep('syrup 2');
  keeper.finish();
  keeper.keep('syrup 3');
  keeper.flush();
  await vi.runAllTimersAsync();
  expect(stored.size).toBe(0);
});

test('an entry outlives the day on which a clock that was years behind is set right', async () => {
  vi.setSystemTime(Date.parse('2020-01-01'));
  const { keeper } = await open();
  keeper.keep('rice');
  await vi.advanceTimersByTimeAsync(300);
  vi.setSystemTime(START);
  expect((await open()).restored).toMatchObject({ data: 'rice' });
});

test.each(['{', '{}', '[]', `{"createdAt":${START}}`, `{"createdAt":${START},"data":{}}`, '{"data":"rice"}'])(
  'the stored text %s is removed',
  async (text) => {
    stored.set(ANA, text);
    expect((await open()).restored).toBeNull();
    expect(stored.size).toBe(0);
  },
);

test('a failing store leaves the form empty and working', async () => {
  const keeper = new ReceiptKeeper<string>(() => Promise.reject(new Error('locked')), 'shop:ana');
  await expect(keeper.restore(readEntry)).resolves.toBeNull();
  keeper.keep('rice');
  keeper.flush();
  keeper.finish();
  await vi.runAllTimersAsync();
});

test('an answer that comes late leaves the next delivery alone', async () => {
  const first = await open();
  first.keeper.keep('rice');
  first.keeper.flush();
  await vi.advanceTimersByTimeAsync(1000);
  const next = await open();
  next.keeper.discard();
  next.keeper.keep('syrup');
  await vi.runAllTimersAsync();
  first.keeper.finish();
  await vi.runAllTimersAsync();
  expect(JSON.parse(stored.get(ANA) ?? '')).toMatchObject({ data: 'syrup' });
});
