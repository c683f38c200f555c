import { expect, test } from 'vitest';

import { levelBody, levelDraft, NEW_LEVEL } from './priceLevels';

test('an edited level without markup, code and order is sent without them', () => {
  const draft = levelDraft({
    id: 'pl_1',
    name: 'Wholesale',
    code: null,
    description: 'By the box',
    markupPercent: 0,
    sortOrder: 3,
    isDefault: false,
    isActive: true,
  });
  expect(draft).toEqual({ ...NEW_LEVEL, id: 'pl_1', name: 'Wholesale', description: 'By the box', sortOrder: '3' });
  expect(levelBody({ ...draft, name: ' Dealer ', sortOrder: '' })).toEqual({
    name: 'Dealer',
    code: null,
    description: 'By the box',
    markup_percent: null,
    sort_order: 0,
    is_default: false,
    is_active: true,
  });
});
