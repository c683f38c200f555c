import { expect, test } from 'vitest';

import { mapBatchTrace } from '@/client/inventory/distributionTrace';

import { batchFdaHtml } from './batchFdaHtml';

const BATCH = {
  lot_number: 'L-1',
  expiry_date: '2027-01-31',
  received_quantity: 100,
  received_date: '2026-03-02',
  product: { name: 'Syrup <60 ml>', generic_name: null },
};
const SENDER = { tenantName: 'Botika & Co', userName: ' Ana ', branchName: null };
/** Half past midnight for the business. */
const NOW = Date.parse('2026-03-14T16:30:00Z');

/** The words of the document, as a reader sees them. */
function wordsOf(batch: object, distributions: object[]): string {
  const document = batchFdaHtml(mapBatchTrace({ batch, distributions }), SENDER, NOW);
  const body = document.slice(document.indexOf('<body>'));
  return body
    .replace(/<[^>]+>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
}

test('the list names everybody, with the days of the business', () => {
  const ana = {
    recipient_name: 'Ana <b>',
    recipient_license_no: 'LTO-7',
    recipient_address: ' ',
    unit: 'box',
    reference_no: 'SI-000001',
    distributed_at: '2026-03-02T23:30:00Z',
  };
  const words = wordsOf(BATCH, [
    { ...ana, quantity: 60, channel: 'POS ' },
    { quantity: 30, channel: 'order' },
    { ...ana, quantity: -10, channel: 'return' },
  ]);
  expect(words).toContain('Botika &amp; Co PRODUCT DISTRIBUTION LIST Prepared for FDA compliance SUMMARY');
  expect(words).toContain('Syrup &lt;60 ml&gt; Generic: — LOT NO. L-1 Expiry Jan 31, 2027');
  expect(words).toContain('Supplier — Received Date Mar 2, 2026');
  expect(words).toContain('Received 100 box − Total Distributed 80 box 3 distributions = Remaining 20 box');
  expect(words).toContain('1 Mar 3, 2026 Ana &lt;b&gt; LTO-7 — 60 POS Sale SI-000001');
  expect(words).toContain('2 — — — — 30 Sales Order —');
  expect(words).toContain('−10 Return SI-000001 TOTAL 80 box Printed Mar 15, 2026, 12:30 AM · Ana');
  expect(words).not.toContain('CHECK');
});

test.each([
  [[{ quantity: 56 }], 50, 'Remaining −6', 'CHECK Distributed exceeds received by 6 —'],
  [[{ quantity: 0.1 }, { quantity: 0.2 }], 0.3, '2 distributions = Remaining 0 DISTRIBUTIONS', 'TOTAL 0.3'],
  [[], 5, 'Total Distributed 0 0 distributions = Remaining 5', 'No records for this report. TOTAL 0'],
])('%j out of %d received', (distributions, received, ...texts) => {
  const words = wordsOf({ ...BATCH, received_quantity: received }, distributions);
  for (const text of texts) expect(words).toContain(text);
});
