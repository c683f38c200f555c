import { readdirSync } from 'node:fs';

import { expect, test } from 'vitest';

import { openShop } from '@/testing/shop';

test('a new database has gone through every migration, and has 44 tables and 65 named indexes', async () => {
  const shop = await openShop();
  const applied = await shop.db.all<{ file: string }>(
    "SELECT printf('v%02d_%s.ts', version, name) AS file FROM schema_migrations ORDER BY version",
  );
  const files = readdirSync(import.meta.dirname).filter((file) => /^v\d+_\w+\.ts$/.test(file));
  expect(applied.map(({ file }) => file)).toEqual(files.sort());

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
