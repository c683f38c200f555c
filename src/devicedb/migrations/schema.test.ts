import { expect, test } from 'vitest';

import { openShop } from '@/testing/shop';

test('a new database ends at version 21 with 44 tables and 65 named indexes', async () => {
  const shop = await openShop();
  const versions = await shop.db.all<{ version: number }>('SELECT version FROM schema_migrations ORDER BY version');
  expect(versions.map(({ version }) => version)).toEqual(Array.from({ length: 21 }, (_, index) => index + 1));

  const objects = await shop.db.all(
    `SELECT type, count(*) AS count FROM sqlite_master
    WHERE name NOT LIKE 'sqlite_%' AND name <> 'schema_migrations'
    GROUP BY type ORDER BY type`,
  );
  expect(objects).toEqual([
    { type: 'index', count: 65 },
    { type: 'table', count: 44 },
  ]);
  await shop.close();
});
