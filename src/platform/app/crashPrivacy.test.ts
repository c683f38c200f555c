import { expect, test } from 'vitest';

import { safeCrash } from './crashPrivacy';

const KEY = 'c0ffee11'.repeat(8);

test('a crash report carries no key, PIN, password or request body', () => {
  const report = safeCrash({
    type: undefined,
    message: `cannot open with ${KEY}`,
    exception: {
      values: [
        { type: 'Error', value: `near "PRAGMA": PRAGMA key = "x'${KEY}'"` },
        { type: 'Error', value: `ATTACH 'a.enc' AS enc KEY 'hunter2'` },
        { type: 'TypeError', value: "Cannot read property 'lines' of undefined" },
      ],
    },
    request: { url: 'https://shop.test/v1/users', data: { pin: '4711' } },
    extra: { body: 'hunter2' },
    breadcrumbs: [
      { category: 'touch', message: 'Touch event within element: 4711' },
      { category: 'console', message: 'hunter2' },
      { category: 'xhr', data: { method: 'POST', url: 'https://shop.test/v1/login?pin=4711', body: 'hunter2' } },
      { category: 'navigation', message: 'online/orders' },
    ],
  });

  expect(JSON.stringify(report)).not.toMatch(new RegExp(`${KEY}|4711|hunter2`));
  expect(report.exception?.values?.at(-1)?.value).toBe("Cannot read property 'lines' of undefined");
  expect(report.breadcrumbs).toMatchObject([
    { category: 'xhr', data: { method: 'POST', url: 'https://shop.test/v1/login' } },
    { category: 'navigation', message: 'online/orders' },
  ]);
});
