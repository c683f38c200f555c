import { expect, test } from 'vitest';

import { profileErrors } from './profileErrors';

const GOOD = { name: 'Botika', email: '', website: '' };

test.each([
  [{ name: ' B ' }, { name: 'Enter the company name' }],
  [{ name: '  ' }, { name: 'Enter the company name' }],
  [{ name: 'QM', email: ' a@b.ph ', website: 'HTTPS://b.ph/shop?x=1 ' }, {}],
  [{ email: 'a@b' }, { email: 'Enter a valid email address' }],
  [{ email: 'a b@c.ph' }, { email: 'Enter a valid email address' }],
  [{ email: 'a@b@c.ph' }, { email: 'Enter a valid email address' }],
  [{ website: 'b.ph' }, { website: 'Start with http:// or https://' }],
  [{ website: 'https://' }, { website: 'Start with http:// or https://' }],
  [{ website: 'https://b.ph/my shop' }, { website: 'Start with http:// or https://' }],
])('the profile %j is wrong in %j', (change, errors) => {
  expect(JSON.parse(JSON.stringify(profileErrors({ ...GOOD, ...change })))).toEqual(errors);
});
