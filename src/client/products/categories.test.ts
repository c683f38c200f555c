import { expect, test } from 'vitest';

import { categoryBody, categoryDraft, possibleParents, type CategoryModel } from './categories';

const DRINKS: CategoryModel = {
  id: 'drinks',
  name: 'Drinks',
  description: null,
  parentId: null,
  parentName: null,
  childCount: 1,
  sortOrder: 3,
  isActive: true,
};
const JUICE = { ...DRINKS, id: 'juice', name: 'Juice', parentId: 'drinks' };
const HOME = { ...DRINKS, id: 'home', name: 'Home' };

test.each([
  [undefined, ['drinks', 'home']],
  ['juice', ['drinks', 'home']],
  ['home', ['drinks']],
  ['drinks', []],
])('the parents offered to %s are %j', (id, parents) => {
  expect(possibleParents(id, [DRINKS, JUICE, HOME]).map((category) => category.id)).toEqual(parents);
});

test('an emptied category is sent without what it had', () => {
  const draft = { ...categoryDraft(JUICE), name: ' Juices ', description: ' ', parentId: '', sortOrder: '' };
  expect(categoryBody(draft)).toEqual({
    name: 'Juices',
    description: null,
    parent_id: null,
    sort_order: 0,
    is_active: true,
  });
});
