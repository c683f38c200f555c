import type { AxiosAdapter } from 'axios';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { setActiveMode } from '@/rules/activeMode';
import { LOST, refused } from '@/testing/failures';
import { guest } from '@/testing/guest';

import { api } from './api';
import { apiErrorMessage } from './errors';
import { sendWrite } from './sendWrite';
import { useSyncStatus } from './useSyncStatus';

/** What becomes of the next requests. All others are answered. */
let fates: Error[] = [];
/** The keys of those that were sent. */
let keys: unknown[] = [];

const line: AxiosAdapter = async (config) => {
  keys.push(config.headers.get('Idempotency-Key'));
  const failure = fates.shift();
  if (failure) throw failure;
  return { status: 200, statusText: '', data: 'recorded', headers: {}, config };
};

beforeEach(() => {
  vi.useFakeTimers();
  setActiveMode('online');
  useTerminalAuth.setState({ tenant: 'shop', user: guest({ id: 'ana' }) });
});
afterEach(async () => {
  await write('/end');
  fates = [];
  keys = [];
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
  useSyncStatus.setState(useSyncStatus.getInitialState());
  setActiveMode(null);
  vi.useRealTimers();
});

async function write(path = '/users/ben/deactivate', body: unknown = {}): Promise<unknown> {
  const sent = api.post<unknown>(path, body, { adapter: (config) => sendWrite(config, line) });
  const said = sent.then(({ data }) => data, apiErrorMessage);
  await vi.runAllTimersAsync();
  return said;
}

/** Which requests went under which key, the first one being 1. */
const order = () => keys.map((key) => keys.indexOf(key) + 1);

const UNKNOWN = expect.stringContaining('may have been recorded all the same');
const BUSY = refused(429, { message: 'Too many requests' });
const WRONG = refused(422, { message: 'It is closed' });

test.each([
  ['an answer that got lost is asked for again', [LOST], ['recorded', 'recorded'], [1, 1, 3]],
  ['also one that a gateway replaced', [refused(502, '<html>')], ['recorded', 'recorded'], [1, 1, 3]],
  ['a refusal is an answer', [WRONG], ['It is closed', 'recorded'], [1, 2]],
  ['also the refusal of a repeated request', [LOST, WRONG], ['It is closed', 'recorded'], [1, 1, 3]],
  ['nothing else is one after a lost answer', [LOST, BUSY, BUSY], [UNKNOWN, UNKNOWN], [1, 1, 1]],
  ['the end of a session neither', [LOST, refused(401)], [UNKNOWN, 'recorded'], [1, 1, 1]],
])('%s', async (_case, failures, said, sent) => {
  fates = failures;
  expect([await write(), await write()]).toEqual(said);
  expect(order()).toEqual(sent);
});

test.each<[string, () => unknown]>([
  ['something else was written', () => write('/users/ben/reactivate')],
  ['somebody else writes', () => useTerminalAuth.setState({ user: guest({ id: 'cai' }) })],
  ['somebody else had time to undo it', () => vi.advanceTimersByTime(600_000)],
  ['it is for another branch', () => useTerminalAuth.setState({ branchId: 'south' })],
])('the same is meant anew once %s', async (_case, happens) => {
  fates = [LOST, LOST];
  await write();
  await happens();
  await write();
  expect(keys.at(-1)).not.toBe(keys[0]);
});

test('a file is never taken for the last one', async () => {
  fates = [LOST, LOST];
  await write('/settings/tenant/logo', new FormData());
  await write('/settings/tenant/logo', new FormData());
  expect(order()).toEqual([1, 1, 3]);
});

test('without a connection, nobody waits for a second try', async () => {
  useSyncStatus.setState({ online: false });
  fates = [LOST];
  expect(await write()).toEqual(UNKNOWN);
  expect(order()).toEqual([1]);
});

test('a phone that was put away for an hour repeats nothing by itself', async () => {
  fates = [LOST];
  const said = api.post('/users/ben/deactivate', {}, { adapter: (config) => sendWrite(config, line) });
  const refusal = expect(said).rejects.toThrow('may have been recorded all the same');
  await vi.advanceTimersByTimeAsync(500);
  vi.setSystemTime(Date.now() + 3_600_000);
  await vi.runAllTimersAsync();
  await refusal;
  expect(order()).toEqual([1]);
});
