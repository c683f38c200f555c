import type { TextInput } from 'react-native';
import { expect, test } from 'vitest';

import { isBack, noteMove, noteTouch } from './selectText';

const price = { name: 'price' } as unknown as TextInput;
const cost = { name: 'cost' } as unknown as TextInput;

/** All that was heard at once has been drawn, and no timer has come yet. Gives a time while that was going on. */
async function draw(): Promise<number> {
  let during = 0;
  queueMicrotask(() => {
    during = performance.now();
  });
  for (let step = 0; step < 5; step += 1) await Promise.resolve();
  return during;
}

test('Android only sets the caret in a field that is tapped before its loss of the focus was drawn', async () => {
  noteMove(price, false);
  noteMove(cost, true);
  const during = await draw();
  noteTouch(during);
  noteMove(cost, false);
  noteMove(price, true);
  expect(isBack()).toBe(true);
});

test.each([
  ['selects a field that was left before', false, false],
  ['only sets the caret in one that had the focus', true, true],
])('Android %s, once that was drawn', async (_what, hadFocus, isKnownBack) => {
  noteMove(price, hadFocus);
  noteMove(cost, !hadFocus);
  noteMove(price, hadFocus);
  await draw();
  noteTouch(performance.now());
  if (hadFocus) noteMove(price, false);
  noteMove(cost, true);
  noteMove(cost, false);
  noteMove(price, true);
  expect(isBack()).toBe(isKnownBack);
});
