import { expect, it } from 'vitest';

import { donutArcs, RING_LENGTH } from './donutArcs';

const arc = (index: number, from: number, to: number) => ({
  label: String(index),
  color: 'red',
  start: expect.closeTo(from * RING_LENGTH, 6),
  length: expect.closeTo((to - from) * RING_LENGTH - 1.2, 6),
});

it.each([
  ['two halves', [50, 50], [arc(0, 0, 0.5), arc(1, 0.5, 1)]],
  ['a share of nothing', [0, 100], [arc(1, 0, 1)]],
  ['a share thinner than the gap, which keeps its place', [0.4, 99.6], [arc(1, 0.004, 1)]],
  ['a negative share, which bends none of the others', [90, -50, 60], [arc(0, 0, 0.6), arc(2, 0.6, 1)]],
  ['refunds alone', [-100], []],
])('the ring of %s', (_case, shares, arcs) => {
  expect(donutArcs(shares.map((w, index) => ({ label: String(index), color: 'red', w })))).toEqual(arcs);
});
