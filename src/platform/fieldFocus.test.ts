import type { TextInput } from 'react-native';
import { expect, test } from 'vitest';

import { isBack, noteMove, noteTouch } from './fieldFocus';

type Moves = [field: TextInput, hasFocus: boolean][];

const price = { name: 'price' } as unknown as TextInput;
const cost = { name: 'cost' } as unknown as TextInput;
const toCost: Moves = [
  [price, false],
  [cost, true],
];
const toPrice: Moves = [
  [cost, false],
  [price, true],
];

/** React draws what was heard at once. Gives a time while it does. */
async function draw(): Promise<number> {
  let during = 0;
  queueMicrotask(() => {
    during = performance.now();
  });
  for (let step = 0; step < 5; step += 1) await Promise.resolve();
  return during;
}

// Android knows of a move once it is drawn. No timer comes in between: the phone is busy again.
test.each([
  { moves: toCost, touched: 'while that is drawn', more: toPrice, selects: true },
  { moves: toCost, touched: 'after that', more: toPrice, selects: false },
  { moves: toPrice, touched: 'after that', more: [...toCost, ...toPrice], selects: true },
])('a price that is tapped $touched is selected by the app: $selects', async ({ moves, touched, more, selects }) => {
  for (const [field, hasFocus] of moves) noteMove(field, hasFocus);
  const during = await draw();
  noteTouch(touched === 'after that' ? performance.now() : during);
  for (const [field, hasFocus] of more) noteMove(field, hasFocus);
  expect(isBack()).toBe(selects);
});
