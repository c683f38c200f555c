import { expect, test } from 'vitest';

import { readEarly } from './readEarly';

const fail = () => Promise.reject(new Error('full'));

test('an early answer is taken once, also while it is on its way, and a failure is read anew', async () => {
  const answers = [() => 'first', () => 'second', fail, () => 'fourth', fail, () => 'sixth'];
  const place = readEarly(async () => answers.shift()?.());

  place.begin();
  const underWay = place.take();
  expect(underWay).toBeInstanceOf(Promise);
  expect(await underWay).toBe('first');

  place.begin();
  await new Promise(setImmediate);
  expect(place.take()).toBe('second');

  place.begin();
  await expect(place.take()).rejects.toThrow('full');
  expect(await place.take()).toBe('fourth');

  place.begin();
  await new Promise(setImmediate);
  expect(await place.take()).toBe('sixth');
});
