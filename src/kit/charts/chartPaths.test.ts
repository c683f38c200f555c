import { describe, expect, it } from 'vitest';

import { smoothPath, toPoints, type Point } from './chartPaths';

describe('toPoints', () => {
  it.each<[string, number[], number, Point[]]>([
    [
      'from the baseline to the top line',
      [0, 50, 100],
      100,
      [
        [0, 126],
        [100, 65],
        [200, 4],
      ],
    ],
    ['a single value in the middle', [100], 100, [[100, 4]]],
    [
      'losses on the baseline, also without a peak',
      [-30, 0],
      0,
      [
        [0, 126],
        [200, 126],
      ],
    ],
    ['nothing', [], 100, []],
  ])('draws %s', (_case, values, max, points) => {
    expect(toPoints(values, max, 200, 130, 4)).toEqual(points);
  });
});

describe('smoothPath', () => {
  it.each<[string, Point[], string]>([
    ['no points', [], ''],
    ['one point', [[10, 20]], 'M10.0 20.0'],
    [
      'two points, a straight piece',
      [
        [0, 100],
        [60, 40],
      ],
      'M0.0 100.0 C10.0 90.0 50.0 50.0 60.0 40.0',
    ],
    [
      'a peak, level at its top',
      [
        [0, 60],
        [60, 0],
        [120, 60],
      ],
      'M0.0 60.0 C10.0 50.0 40.0 0.0 60.0 0.0 C80.0 0.0 110.0 50.0 120.0 60.0',
    ],
    [
      'a first sale, flat until then',
      [
        [0, 60],
        [60, 60],
        [120, 0],
      ],
      'M0.0 60.0 C10.0 60.0 40.0 60.0 60.0 60.0 C80.0 50.0 110.0 10.0 120.0 0.0',
    ],
  ])('of %s', (_case, points, path) => {
    expect(smoothPath(points)).toBe(path);
  });
});
