import { expect, test } from 'vitest';

import { googleErrorMessage } from './googleSignIn';

const failure = (code: string, message = 'failed') => Object.assign(new Error(message), { code });

test.each([
  [failure('PLAY_SERVICES_NOT_AVAILABLE'), /^Google Play services is missing/],
  [failure('ASYNC_OP_IN_PROGRESS'), /already open/],
  [failure('10'), /DEVELOPER_ERROR/],
  [new Error('developer_error: see the guide'), /registered with Google/],
  [new Error('No network'), /^No network$/],
  ['text', /^Google sign-in failed\.$/],
])('%s is told as %s', (error, message) => {
  expect(googleErrorMessage(error)).toMatch(message);
});
