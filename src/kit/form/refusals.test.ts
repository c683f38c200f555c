import { expect, test } from 'vitest';

import { refused } from '@/testing/failures';

import { readRefusals, standing } from './refusals';

const errors = { contact_person: ['Too long.'], branch: ['Closed.'] };

const SENT = { name: 'Mercury', contactPerson: 'Ana' };

test.each([
  ['as it was sent', {}, ['Too long.', 'Closed.']],
  ['with another field changed', { name: 'Mercury Trading' }, ['Too long.']],
  ['with the refused field changed', { contactPerson: 'An' }, []],
])('what the backend refused, in a draft %s', (_, change, standingTexts) => {
  const draft = { ...SENT, ...change };
  expect(standing(readRefusals(refused(422, { errors }), SENT), draft).map(({ text }) => text)).toEqual(standingTexts);
});
