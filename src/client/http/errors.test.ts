import { AxiosError } from 'axios';
import { expect, test } from 'vitest';

import { LOST, refused } from '@/testing/failures';

import {
  apiErrorCode,
  apiErrorMessage,
  apiErrorStatus,
  failureTitle,
  fieldErrors,
  isNetworkError,
  UnconfirmedError,
} from './errors';

test.each([
  ['a reply with a message', refused(500, { message: 'Out of paper' }), 'Out of paper'],
  ['a missing permission', refused(403, { message: 'This action is unauthorized.' }), 'Your role doesn’t allow this.'],
  ['a reply without one', refused(500, '<html>'), 'Request failed (HTTP 500).'],
  ['a request that was never sent', new AxiosError('Bad address'), 'Bad address'],
  ['any other error', new Error('No such table'), 'No such table'],
  ['a full disk', new Error('database or disk is full'), 'There is not enough free space.'],
  [
    'a full phone that has no room for a folder',
    new Error('Unable to create file or directory: directory already exists or could not be created'),
    'There is not enough free space.',
  ],
  ['no error at all', 'text', 'Something went wrong.'],
])('%s', (_name, error, message) => {
  expect(apiErrorMessage(error)).toBe(message);
  expect(isNetworkError(error)).toBe(false);
});

test('a request without a reply names the server', () => {
  expect(isNetworkError(LOST)).toBe(true);
  expect(apiErrorMessage(LOST, 'http://shop.test/v1')).toBe(
    "Can't reach the server at http://shop.test/v1. Check the connection and try again.",
  );
});

test('codes, status and the first message of each field are read from the reply', () => {
  const error = refused(422, {
    message: 'No',
    error_code: 'PRICE_DRIFT',
    errors: { name: ['First', 'Second'], sku: [], code: 'Text' },
  });
  expect([apiErrorCode(error), apiErrorStatus(error), fieldErrors(error)]).toEqual([
    'PRICE_DRIFT',
    422,
    { name: 'First' },
  ]);
  expect([apiErrorCode(new Error('x')), apiErrorStatus(null), fieldErrors(null)]).toEqual([undefined, undefined, {}]);
});

test.each([
  [refused(422), 'Could not save'],
  [refused(429), 'The server is busy'],
  [new UnconfirmedError(), 'No answer from the server'],
])('only a refusal is called a failure: %s', (error, title) => {
  expect(failureTitle(error, 'Could not save')).toBe(title);
});
