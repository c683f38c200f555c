import type { AppDbTx } from '@/devicedb/AppDb';
import type { SqlValue } from '@/platform/database/driver';

import { lastRow, MANY, PART } from './longTables';
import { pageParams, paginate, type PageEnvelope } from './params';
import { countRows } from './readPage';
import type { Query } from './Router';

/** The rows from one time up to another, exclusive. Rows after `last` were only added once the reading had begun. */
export type PartOfTime = readonly [from: string, to: string, last: number];

/**
 * Divides a period of a long table into parts of about as many rows, the newest first. A period with few rows is one
 * part. `at` is the column with the time, which needs an index.
 */
export async function partsOfTime(db: AppDbTx, table: string, at: string, from = '', to = '9'): Promise<PartOfTime[]> {
  const period = `SELECT 1 FROM ${table} WHERE ${at} >= ? AND ${at} < ? LIMIT ${MANY}`;
  const [last, rows] = await Promise.all([lastRow(db, table), countRows(db, `(${period})`, [from, to])]);
  if (rows < MANY) return [[from, to, last]];
  // Most rows were added in the order of their time, so the time of every 2000th row is a good place to divide.
  const samples = Array.from({ length: Math.floor(last / PART) }, (_, index) => (index + 1) * PART);
  const found = await db.all<{ at: string }>(
    `SELECT DISTINCT ${at} AS at FROM json_each(?) CROSS JOIN ${table} AS sample ON sample.rowid = value
    WHERE ${at} > ? AND ${at} < ? ORDER BY ${at} DESC`,
    [JSON.stringify(samples), from, to],
  );
  const times = [to, ...found.map((sample) => sample.at), from];
  return times.slice(1).map((start, index) => [start, times[index] ?? to, last]);
}

/**
 * Reads a page of a list that is divided into parts. `from` comes after FROM and finds the rows of one part. `sql` reads
 * them, newest first, and ends with LIMIT ? OFFSET ?. In both, ?1 to ?3 are the values of the part.
 */
export async function readPageOfParts<Row>(
  db: AppDbTx,
  query: Query,
  parts: readonly PartOfTime[],
  list: { from: string; sql: string; params: readonly SqlValue[]; perPage: number },
): Promise<PageEnvelope<Row>> {
  const { page, perPage } = pageParams(query, list.perPage);
  const totals = await Promise.all(parts.map((part) => countRows(db, list.from, [...part, ...list.params])));
  const rows: Promise<Row[]>[] = [];
  const start = (page - 1) * perPage;
  let newer = 0;
  for (const [index, part] of parts.entries()) {
    const total = totals[index] ?? 0;
    const skipped = Math.max(0, start - newer);
    const wanted = Math.min(total, start + perPage - newer) - skipped;
    if (wanted > 0) rows.push(db.all<Row>(list.sql, [...part, ...list.params, wanted, skipped]));
    newer += total;
  }
  return paginate((await Promise.all(rows)).flat(), newer, page, perPage);
}
