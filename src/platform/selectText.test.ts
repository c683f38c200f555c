import type { TextInput } from 'react-native';
import { expect, test } from 'vitest';

import { isBack, noteMove, noteTouch } from './selectText';

test.each([
  ['before the phone has drawn that it had left', -Infinity, false],
  ['after that', Infinity, true],
])('a finger that comes back to a field %s', async (_when, touchedAt, isSelected) => {
  const [price, cost] = [{}, {}] as [TextInput, TextInput];
  noteMove(price, false);
  noteMove(cost, true);
  // The phone is busy again before any timer.
  await Promise.resolve();
  noteTouch(touchedAt);
  noteMove(cost, false);
  noteMove(price, true);
  expect(isBack()).toBe(!isSelected);
});

test('a field that is left and tapped again while the phone is busy, right after it got the focus', async () => {
  const [price, cost] = [{}, {}] as [TextInput, TextInput];
  noteMove(price, true);
  await Promise.resolve();
  noteTouch(Infinity);
  noteMove(price, false);
  noteMove(cost, true);
  noteMove(cost, false);
  noteMove(price, true);
  expect(isBack()).toBe(true);
});
