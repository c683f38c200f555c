import { afterEach, expect, test } from 'vitest';

import { docHref, docNoun, isLocalBackend, receiptDocName, setActiveMode } from './activeMode';

afterEach(() => setActiveMode(null));

test.each([
  ['offline', true, 'order', '/online/order/7', ['purchase order', 'Purchase order', 'Purchase Order']],
  ['online', false, 'invoice', '/online/invoice/7', ['goods receipt', 'Goods receipt', 'Goods Receipt']],
  [null, false, 'invoice', '/online/invoice/7', ['goods receipt', 'Goods receipt', 'Goods Receipt']],
] as const)('the words and routes of mode %s', (mode, local, noun, href, names) => {
  setActiveMode(mode);
  expect([isLocalBackend(), docNoun(), docHref('7')]).toEqual([local, noun, href]);
  expect([receiptDocName(), receiptDocName('Sentence'), receiptDocName('Title')]).toEqual(names);
});
