import { afterEach, beforeEach, expect, test } from 'vitest';

import { listDataTables } from '@/devicedb/backup/dataTables';
import { insertRow } from '@/devicedb/rows';
import { Router } from '@/localapi/core/Router';
import { getSessionUser } from '@/localapi/people/users';
import { registerAll } from '@/localapi/registerAll';
import type { CreditStatement } from '@/rules/records/CreditAccount';
import { openShop, type Shop } from '@/testing/shop';

import { seedDemoBusiness } from './demo/seedDemoBusiness';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
  const [owner] = await shop.db.all<{ id: string }>('SELECT id FROM users');
  const user = await getSessionUser(shop.db, owner?.id ?? '');
  if (user) await seedDemoBusiness(shop.db, user);
  for (const table of await listDataTables(shop.db)) await fillIfEmpty(table);
}, 60_000);
afterEach(() => shop.close());

/** Gives a table that has no rows one that belongs to the first row of each table that it refers to. */
async function fillIfEmpty(table: string): Promise<void> {
  const [row] = await shop.db.all(`SELECT 1 FROM ${table}`);
  if (row) return;
  const columns = await shop.db.all<{ name: string; type: string; parent: string | null }>(
    `SELECT name, columns.type, links."table" AS parent
    FROM pragma_table_info(?1) AS columns LEFT JOIN pragma_foreign_key_list(?1) AS links ON links."from" = name
    WHERE dflt_value IS NULL`,
    [table],
  );
  const values = columns.map(async ({ name, type, parent }) => {
    const [linked] = parent === null ? [] : await shop.db.all<{ id: string }>(`SELECT id FROM ${parent}`);
    return [name, linked?.id ?? (type === 'TEXT' ? new Date().toISOString() : 1)] as const;
  });
  await insertRow(shop.db, table, Object.fromEntries(await Promise.all(values)));
}

const TABLES = {
  '/distribution/by-product/': 'products',
  '/distribution/by-batch/': 'product_batches',
  '/products/:': 'products',
  '/inventory/suppliers/': 'suppliers',
  '/inventory/goods-receipts/': 'goods_receipts',
  '/pos/sessions/': 'shifts',
  '/pos/transactions/': 'pos_transactions',
  '/payments/:': 'payments',
  '/customers/': 'customers',
  '/orders/': 'orders',
  '/expenses/': 'expenses',
  '/users/': 'users',
};

/** All lists and reports, and each page of a record for all of them. */
async function pages(): Promise<string[]> {
  const paths: string[] = [];
  class Listed extends Router {
    override route(method: string, path: string, handler: Parameters<Router['route']>[2]): this {
      if (method === 'get') paths.push(path);
      return super.route(method, path, handler);
    }
  }
  registerAll(new Listed());
  const urls = paths.map(async (path) => {
    if (!path.includes(':')) return [path, `${path}?from=2026-01-01&to=2026-12-31`];
    const table = Object.entries(TABLES).find(([start]) => path.includes(start))?.[1];
    const rows = table === undefined ? [] : await shop.db.all<{ id: string }>(`SELECT id FROM ${table}`);
    return rows.map(({ id }) => path.replace(/:\w+/, id));
  });
  return (await Promise.all(urls)).flat();
}

test('every list and report opens, whichever dates of a restored shop can’t be read', async () => {
  const urls = await pages();
  const refused = async () => {
    const replies = urls.map((url) => shop.api.get(url, { validateStatus: () => true }));
    return (await Promise.all(replies)).flatMap(({ status }, index) => (status === 200 ? [] : urls[index]));
  };
  const before = await refused();
  expect([urls.length > 150, before.length < 5]).toEqual([true, true]);
  const dates = await shop.db.all<{ name: string; columns: string }>(
    `SELECT tables.name, group_concat(columns.name || ' = ''soon''') AS columns
    FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
    WHERE tables.type = 'table' AND (columns.name LIKE '%\\_at' ESCAPE '\\' OR columns.name LIKE '%\\_date' ESCAPE '\\')
      AND columns.name <> 'deleted_at' AND tables.name <> 'schema_migrations'
    GROUP BY tables.name`,
  );
  for (const { name, columns } of dates) {
    await shop.db.run(`UPDATE ${name} SET ${columns}`);
    expect([name, await refused()]).toEqual([name, before]);
  }
}, 60_000);

test('what a customer returned and owes stays in its list if its date can’t be read', async () => {
  const [debt] = await shop.db.all<{ id: string }>('SELECT customer_id AS id FROM customer_ar_ledger WHERE debit > 0');
  const shown = async () => {
    const returns = await shop.api.get<{ total: number }>('/returns');
    const account = await shop.api.get<CreditStatement>(`/customers/${debt?.id}/credit/statement`);
    return [returns.data.total, account.data.summary.total_charges];
  };
  const before = await shown();
  expect(Math.min(...before)).toBeGreaterThan(0);
  await shop.db.run("UPDATE pos_returns SET created_at = 'soon'");
  await shop.db.run("UPDATE customer_ar_ledger SET transaction_date = 'soon'");
  expect(await shown()).toEqual(before);
});
