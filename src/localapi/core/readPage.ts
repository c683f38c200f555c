import type { AppDbTx } from '@/devicedb/AppDb';
import type { SqlValue } from '@/platform/database/driver';

import { metaPage, pageParams, paginate, type MetaPage, type PageEnvelope } from './params';
import { readRow } from './readRow';
import type { Query } from './Router';

/** How many rows a FROM clause gives. */
export async function countRows(db: AppDbTx, from: string, params: readonly SqlValue[] = []): Promise<number> {
  const { total } = await readRow<{ total: number }>(db, `SELECT count(*) AS total FROM ${from}`, params);
  return total;
}

/** The requested page. Its SQL contains LIMIT ? OFFSET ?, whose values come after the others. */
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

/** The same page in the envelope that reports use. */
export async function readMetaPage<Row>(...request: Parameters<typeof readPage>): Promise<MetaPage<Row>> {
  const { data, total, current_page: page, per_page: perPage } = await readPage<Row>(...request);
  return metaPage(data, total, page, perPage);
}
