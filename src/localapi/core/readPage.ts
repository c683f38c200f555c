import type { AppDbTx } from '@/devicedb/AppDb';
import type { SqlValue } from '@/platform/database/driver';

import { pageParams, paginate, type PageEnvelope } from './params';
import type { Query } from './Router';

/** How many rows stand behind FROM. */
export async function countRows(db: AppDbTx, from: string, params: readonly SqlValue[] = []): Promise<number> {
  const [count] = await db.all<{ total: number }>(`SELECT count(*) AS total FROM ${from}`, params);
  return count?.total ?? 0;
}

/** The page that a request asks for. Its SQL holds LIMIT ? OFFSET ?, whose values follow the others. */
export async function readPage<Row>(
  db: AppDbTx,
  query: Query,
  list: { total: number; sql: string; params?: readonly SqlValue[]; perPage?: number },
): Promise<PageEnvelope<Row>> {
  const { total, sql, params = [] } = list;
  const { page, perPage } = pageParams(query, list.perPage);
  const skipped = (page - 1) * perPage;
  const rows = total > skipped ? await db.all<Row>(sql, [...params, perPage, skipped]) : [];
  return paginate(rows, total, page, perPage);
}
