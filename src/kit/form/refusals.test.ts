import { AxiosError, AxiosHeaders } from 'axios';
import { expect, test } from 'vitest';

import { readRefusals, standing } from './refusals';

const config = { headers: new AxiosHeaders() };
const errors = { contact_person: ['Too long.'], branch: ['Closed.'] };
const refused = new AxiosError(
  '',
  '',
  config,
  {},
  { status: 422, data: { errors }, statusText: '', headers: {}, config },
);

const SENT = { name: 'Mercury', contactPerson: 'Ana' };

test.each([
  ['as it was sent', {}, ['Too long.', 'Closed.']],
  ['with another field changed', { name: 'Mercury Drug' }, ['Too long.']],
  ['with the refused field changed', { contactPerson: 'An' }, []],
])('what the backend refused, in a draft %s', (_, change, standingTexts) => {
  const draft = { ...SENT, ...change };
  expect(standing(readRefusals(refused, SENT), draft).map(({ text }) => text)).toEqual(standingTexts);
});
