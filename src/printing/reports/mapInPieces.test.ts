import { expect, test } from 'vitest';

import { mapInPieces } from './mapInPieces';

test('a long list lets others in before its end, and comes whole and in order', async () => {
  const items = Array.from({ length: 5 }, (_, index) => index);
  const done: (number | string)[] = [];
  setTimeout(() => done.push('tapped'));
  const results = await mapInPieces(items, (item) => {
    const end = Date.now() + 30;
    while (Date.now() < end);
    return done.push(item);
  });
  expect(results).toHaveLength(5);
  expect(done.indexOf('tapped')).toBeLessThan(5);
  expect(done.filter((item) => item !== 'tapped')).toEqual(items);
});
