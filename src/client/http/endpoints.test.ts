import { expect, test } from 'vitest';

import { EP } from './endpoints';

test.each(['..', '.', '%2e%2e', '../categories', 'categories/1', 'a?page=2', 'a#b', 'a%2Fb', '\\..\\units'])(
  'the id %j stays one piece of the path that is sent',
  (id) => {
    const { pathname, search, hash } = new URL(`https://shop.test/api/v1${EP.PRODUCTS.BATCH(id, id)}`);
    expect(pathname).toMatch(/^\/api\/v1\/products\/[^/]+\/batches\/[^/]+$/);
    expect(search + hash).toBe('');
  },
);
