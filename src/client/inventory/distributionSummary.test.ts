import { expect, test } from 'vitest';

import { mapDistRecord } from './distribution';
import { formatPct, formatQty, summarizeBatch, traceStatus } from './distributionSummary';
import { mapBatchTrace } from './distributionTrace';

type Sent = [channel: string, quantity: number, more?: object];

function summaryOf(sent: Sent[], received: number, remaining: number) {
  const records = sent.map(([channel, quantity, more]) => mapDistRecord({ channel, quantity, ...more }));
  return summarizeBatch({ records, received, remaining });
}

const BRANCH = { recipient_name: 'Cebu branch' };
test.each<[string, Sent[], number, number, object]>([
  [
    'a return lowers the orders, whatever it came back from',
    [
      ['pos', 60],
      ['order', 30],
      ['return', -10],
    ],
    100,
    15,
    {
      net: 80,
      returned: 10,
      distributedPct: 80,
      segments: [
        { label: 'Orders (net)', qty: 20, pct: 20 },
        { label: 'POS', qty: 60 },
        { label: 'Disposed / adjusted', qty: 5 },
        { label: 'Remaining', qty: 15 },
      ],
      records: [{ balance: 20 }, { balance: 10 }, { balance: 40 }],
      finalBalance: 20,
    },
  ],
  [
    'returns of more than was ordered lower the register',
    [
      ['pos', 50],
      ['order', 2],
      ['return', -5],
    ],
    50,
    3,
    {
      segments: [
        { label: 'POS', qty: 47, pct: 94 },
        { label: 'Remaining', qty: 3 },
      ],
    },
  ],
  [
    'fractions leave no dust',
    [
      ['pos', 0.1],
      ['pos', 0.2],
    ],
    0.3,
    0,
    { net: 0.3, segments: [{ label: 'POS', qty: 0.3, pct: 100 }], finalBalance: 0 },
  ],
  ['nothing was received', [['pos', 4]], 0, 0, { distributedPct: 0, segments: [{ pct: 0 }], finalBalance: -4 }],
  ['nothing went out', [], 5, 5, { net: 0, recipients: [], first: null, last: null, finalBalance: 5 }],
  [
    'recipients, the largest first',
    [
      ['order', 2, { customer_id: 7, recipient_name: 'Ana', distributed_at: '2026-03-01T09:00:00Z' }],
      ['pos', 3, { recipient_name: 'Ben' }],
      ['transfer', 8, BRANCH],
      ['order', 4, { customer_id: 7, recipient_name: 'Ana', recipient_contact: '0917' }],
      ['return', -3, { recipient_name: 'Ben', distributed_at: '2026-03-02T09:00:00Z' }],
      ['pos', -1],
      ['dispensing', 1, { recipient_name: 'Cora', recipient_contact: '0918' }],
      ['dispensing', 2, { recipient_name: 'Cora', recipient_contact: '0919' }],
    ],
    20,
    4,
    {
      internalCount: 1,
      recipients: [
        { name: 'Cebu branch', internal: true, qty: 8, share: 100 },
        { key: '7', qty: 6, deliveries: 2, contact: '0917', last: '2026-03-01T09:00:00Z', share: 75 },
        { name: 'Cora', contact: '0919', qty: 2 },
        { name: 'Cora', contact: '0918', qty: 1 },
        { name: 'Ben', qty: 0, deliveries: 1, last: '2026-03-02T09:00:00Z', share: 0 },
        { name: '—', qty: -1, deliveries: 0, share: 0 },
      ],
    },
  ],
])('%s', (_, sent, received, remaining, summary) => {
  expect(summaryOf(sent, received, remaining)).toMatchObject(summary);
});

const LOT = { recalled: false, expiry: '2026-03-14', remaining: 1250, isActive: true };
test.each([
  [{}, '2026-03-14T15:59:00Z', 'Active · 1,250 box on hand'],
  [{}, '2026-03-14T16:00:00Z', 'Expired'],
  [{ recalled: true }, '2026-03-20T00:00:00Z', 'Recalled'],
  [{ remaining: 0, isActive: false }, '2026-03-01T00:00:00Z', 'Fully distributed'],
  [{ isActive: false, expiry: null }, '2026-03-01T00:00:00Z', 'Inactive'],
])('a lot with %j is at %s: %s', (lot, now, label) => {
  expect(traceStatus({ ...LOT, ...lot }, 'box', now).label).toBe(label);
});

test('quantities and shares are written out', () => {
  expect([1234.5, -3, 0.25, 0.00001, -0.00001, 1_234_567.123456].map(formatQty)).toEqual([
    '1,234.5',
    '−3',
    '0.25',
    '0',
    '0',
    '1,234,567.1235',
  ]);
  expect([50, 12.34, 0, 99.96].map(formatPct)).toEqual(['50%', '12.3%', '0%', '100%']);
});

test('a trace without its lot still lists what went out', () => {
  expect(mapBatchTrace({ distributions: [{ quantity: 2 }, null] })).toMatchObject({
    product: 'Batch',
    lot: null,
    received: 0,
    isActive: true,
    recalled: false,
    records: [{ product: 'Product', qty: 2, batchId: null }, { qty: 0 }],
  });
});
