import { expect, test } from 'vitest';

import { acceptScan, type AcceptedScan } from './acceptScan';

const held = (code: string, until: number) =>
  Array.from({ length: until / 100 + 1 }, (_, index) => [index * 100, code] as const);

test.each([
  ['held for a second', held('A', 1000), ['0 A']],
  ['held for three seconds', held('A', 3000), ['0 A', '1400 A', '2800 A']],
  [
    'two codes too close',
    [
      [0, 'A'],
      [300, 'B'],
    ],
    ['0 A'],
  ],
  [
    'two codes apart',
    [
      [0, 'A'],
      [500, 'B'],
      [900, 'A'],
    ],
    ['0 A', '500 B', '900 A'],
  ],
  [
    'blank and spaced texts',
    [
      [0, '  '],
      [10, ' A '],
    ],
    ['10 A'],
  ],
  [
    'the same code with and without its 0',
    [
      [0, '0012345678905'],
      [500, '012345678905'],
    ],
    ['0 012345678905'],
  ],
  [
    'a phone that is busy for two seconds after each code, and tells late of what it saw',
    [
      [0, 'A'],
      [2000, 'A'],
      [2000, 'B'],
      [4000, 'B'],
    ],
    ['0 A', '2000 B'],
    2000,
  ],
] as const)('%s', (_case, seen, reported, work?: number) => {
  let last: AcceptedScan | null = null;
  const scans: string[] = [];
  for (const [at, text] of seen) {
    const scan = acceptScan(last, text, at);
    if (!scan) continue;
    last = scan;
    scan.done = at + (work ?? 0);
    scans.push(`${scan.at} ${scan.code}`);
  }
  expect(scans).toEqual(reported);
});
