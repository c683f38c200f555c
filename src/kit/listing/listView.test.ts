import { expect, test } from 'vitest';

import type { Page } from '@/rules/wire';

import { listView } from './listView';

const page = (rows: string[], lastPage = 1): Page<string> => ({ rows, lastPage, page: 1, total: 26 });
const asked = { error: null, isRefetching: false, refetch: () => {} };

test.each([
  ['before anything has come', asked, 1, { loading: true }],
  ['when nothing could be read', { ...asked, error: 'gone' }, 1, { error: 'gone' }],
  ['when only a refresh failed', { ...asked, error: new Error('Gone.'), data: page(['Ana']) }, 1, { rows: ['Ana'] }],
  ['when it was empty, and can’t be read now', { ...asked, error: 'gone', data: page([]) }, 1, { error: 'gone' }],
  ['when there is nothing', { ...asked, data: page([]) }, 1, { loading: false, rows: [] }],
  [
    'while something else is searched',
    { ...asked, data: page(['Ana']), isPlaceholderData: true },
    1,
    { loading: false, outdated: true, rows: ['Ana'] },
  ],
  ['after a search that found nothing', { ...asked, data: page([]), isPlaceholderData: true }, 1, { loading: true }],
  ['when its last page went with its only row', { ...asked, data: page([]) }, 2, { loading: true, gone: true }],
  ['while page 9 is read', { ...asked, data: page(['Ana'], 8), isPlaceholderData: true }, 9, { gone: false }],
])('%s, a list shows what it knows', (_, query, number, shown) => {
  expect(listView(query, number)).toMatchObject(shown);
});
