import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { UnconfirmedError } from '@/client/http/errors';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { answerQuestion, useQuestion } from '@/platform/question';
import { phDayKey } from '@/rules/businessTime';
import { LOST, refused } from '@/testing/failures';
import { guest } from '@/testing/guest';

import { giveUpTry, isToRepeat, sendTry } from './sendTry';

/** The key of each request, in the order in which they were sent. */
let keys: string[] = [];

/** Sends an amount, with what becomes of it. */
async function send(amount: number, failure?: Error): Promise<string> {
  return sendTry('adjustment', { amount }, async (_, key) => {
    keys.push(key);
    if (failure) throw failure;
    return 'recorded';
  }).catch(({ name, message }) => message || name);
}

beforeEach(() => useTerminalAuth.setState({ user: guest({ id: 'ana' }) }));

afterEach(() => {
  giveUpTry('adjustment');
  keys = [];
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
});

/** Which of the requests went under which key, the first one being 1. */
const order = () => keys.map((key) => keys.indexOf(key) + 1);

test.each([
  ['was lost', LOST, [1, 1, 3]],
  ['is a fault of the server', refused(500), [1, 1, 3]],
  ['is still being made', refused(409), [1, 1, 3]],
  ['has to wait', refused(429), [1, 1, 3]],
  ['is a refusal', refused(422), [1, 2, 3]],
])('when the answer %s', async (_case, failure, sent) => {
  await send(100, failure);
  expect(await send(100)).toBe('recorded');
  await send(100);
  expect(order()).toEqual(sent);
});

test('past midnight, the same form still belongs to the day on which it was first sent', async () => {
  const days: string[] = [];
  for (const [now, failure] of [
    ['2026-03-02T23:59:00+08:00', LOST],
    ['2026-03-03T00:01:00+08:00', null],
    ['2026-03-03T00:02:00+08:00', null],
  ] as const) {
    vi.setSystemTime(now);
    await sendTry('expense', { amount: 100 }, async (_input, _key, _isAgain, at) => {
      days.push(phDayKey(at));
      if (failure) throw failure;
    }).catch(() => {});
  }
  vi.useRealTimers();
  expect(days).toEqual(['2026-03-02', '2026-03-02', '2026-03-03']);
});

test('what others do meanwhile changes nothing about what is sent again', async () => {
  const sent: number[] = [];
  for (const [owed, failure] of [
    [500, LOST],
    [200, null],
    [100, null],
  ] as const) {
    const pay = async (_input: object, _key: string, _isAgain: boolean, _at: number, amount: number) => {
      sent.push(amount);
      if (failure) throw failure;
    };
    await sendTry('payment', { amount: null }, pay, () => owed).catch(() => {});
  }
  expect(sent).toEqual([500, 500, 100]);
});

test('a changed form asks first, and what is sent then is something new', async () => {
  await send(100, LOST);
  const held = send(200);
  expect(useQuestion.getState()?.message).toContain('may have been recorded');
  expect(isToRepeat('adjustment')).toBe(true);
  answerQuestion(false);
  expect(await held).toBe('Not sent.');
  expect(order()).toEqual([1]);
  // From now on, its form shows what has become of it.
  expect(isToRepeat('adjustment')).toBe(false);

  const sent = send(200);
  answerQuestion(true);
  expect(await sent).toBe('recorded');
  expect(order()).toEqual([1, 2]);
});

test.each([401, 403, 404, 408, 409, 425, 429, 500])('a %i says nothing about an earlier try', async (status) => {
  await send(100, LOST);
  await send(100, refused(status));
  await send(100);
  expect(order()).toEqual([1, 1, 1]);
});

test.each([
  ['the end of a session', [refused(401)]],
  ['a look at its content after a lost answer', [LOST, refused(422)]],
])('%s refuses it, and the next is new', async (_case, failures) => {
  for (const failure of failures) await send(100, failure);
  expect(await send(200)).toBe('recorded');
  expect(keys.at(-1)).not.toBe(keys[0]);
});

test('an answer that comes after its form was closed ends no later try', async () => {
  const slow = sendTry('adjustment', { amount: 100 }, () => new Promise((resolve) => setTimeout(resolve, 20)));
  giveUpTry('adjustment');
  await send(200, LOST);
  await slow;
  await send(200);
  expect(order()).toEqual([1, 1]);
});

test('whoever closes a form before its answer is lost is not told to try again there', async () => {
  const held = sendTry('adjustment', { amount: 100 }, async () => {
    giveUpTry('adjustment');
    throw new UnconfirmedError();
  });
  await expect(held).rejects.toThrow('Check before you enter it again.');
});

test('a lock keeps what was not answered for the same person in the same workspace alone', async () => {
  await send(100, LOST);
  useTerminalAuth.setState({ user: null });
  giveUpTry('adjustment');
  useTerminalAuth.setState({ user: guest({ id: 'ben' }) });
  const ask = vi.spyOn(useQuestion, 'setState');
  await send(200, LOST);
  useTerminalAuth.setState({ tenant: 'another shop' });
  await send(200);
  expect(ask).not.toHaveBeenCalled();
  expect(order()).toEqual([1, 2, 3]);
  useTerminalAuth.setState({ tenant: null, user: guest({ id: 'ana' }) });
  await send(100);
  expect(order()).toEqual([1, 2, 3, 1]);

  await send(100, LOST);
  useTerminalAuth.setState({ user: null });
  giveUpTry('adjustment');
  useTerminalAuth.setState({ user: guest({ id: 'ana' }) });
  await send(100);
  expect(order()).toEqual([1, 2, 3, 1, 5, 5]);
  vi.restoreAllMocks();
});
