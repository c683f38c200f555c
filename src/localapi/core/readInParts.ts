import type { AppDbTx } from '@/devicedb/AppDb';
import type { SqlValue } from '@/platform/database/driver';

import { givenFilters } from './givenFilters';
import { slicePage, type PageEnvelope } from './params';
import { countRows, readPage } from './readPage';
import { readRow } from './readRow';
import type { Query } from './Router';

/** A cheap phone reads this many rows in less than 100 milliseconds. */
export const PART = 2000;

/** From this many rows on, sorting them takes longer than going through the table in the order of time. */
const MANY = 5000;

/** The long tables, each with the indexed column that tells when something happened. */
const TIMES = {
  customer_ar_ledger: 'transaction_date',
  inventory_transactions: 'transacted_at',
  orders: 'order_date',
  payments: 'paid_at',
  pos_transactions: 'transacted_at',
};
type LongTable = keyof typeof TIMES;

/** Comes after every time, and after text that is none. */
export const END = '~';

/** From the first timestamp up to the second, exclusive. A side that is missing sets no limit. */
interface Period {
  from?: string;
  to?: string;
}

/** Some of the rows that were found, as a JSON list of pairs: the rowid and the time. */
export interface FoundRows {
  found: string;
}

/**
 * Runs a statement for one part of a period after the other, so that a sale waits for a single part. Gives the rows of
 * all parts, the earliest first. In the SQL, ?1 and ?2 are where a part begins and ends. `table` is the longest one that
 * it reads: each part has about as many of its rows.
 */
export async function readInParts<Row>(
  db: AppDbTx,
  table: LongTable,
  period: Period,
  sql: string,
  params: readonly SqlValue[] = [],
): Promise<Row[]> {
  return inTurn(await partsOf(db, table, period), (part) => db.all<Row>(sql, [...part, ...params]));
}

/** Asks for one part at a time, because the database answers all reads in their order. */
async function inTurn<Part, Row>(parts: readonly Part[], read: (part: Part) => Promise<Row[]>): Promise<Row[]> {
  const rows: Row[][] = [];
  for (const part of parts) rows.push(await read(part));
  return rows.flat();
}

export interface LongList {
  table: LongTable;
  period: Period;
  /** What else its rows have to match, as `givenFilters` gives it. */
  where: string;
  params: readonly SqlValue[];
}

/**
 * A page of a long list, newest first. `sql` reads the rows that match a condition, and ends with LIMIT ? OFFSET ?. For a
 * search, no index knows which rows match, so it looks at all of them in parts.
 */
export async function readLongPage<Row>(
  db: AppDbTx,
  query: Query,
  list: LongList & {
    sql: (where: string) => string;
    perPage?: number;
    isSearch?: boolean;
    /** If it is known. */
    total?: number;
    /** The table with an index that SQLite wouldn't choose. */
    indexed?: string;
  },
): Promise<PageEnvelope<Row>> {
  const { table, period, where, sql, perPage, isSearch, indexed = table } = list;
  if (isSearch) {
    const { data: found, ...page } = slicePage(await findInParts(db, list), query, perPage);
    const among = sql('rowid IN (SELECT value FROM json_each(?))');
    return { data: await db.all<Row>(among, [JSON.stringify(found), found.length, 0]), ...page };
  }
  const times = givenFilters([
    [`${TIMES[table]} >= ?`, period.from],
    [`${TIMES[table]} < ?`, period.to],
  ]);
  const params = [...list.params, ...times.params];
  const all = `${indexed} WHERE ${where} AND ${times.where}`;
  const total = list.total ?? (await countRows(db, all, params));
  // A few are found first, and then sorted. Among many, the plus makes SQLite go back from the newest one.
  const found = total < MANY ? `rowid IN (SELECT rowid FROM ${all})` : `+(${where}) AND ${times.where}`;
  return readPage(db, query, { total, sql: sql(found), params, perPage });
}

/** The rowids of all rows in a long list, newest first. */
export async function findInParts(db: AppDbTx, { table, period, where, params }: LongList): Promise<number[]> {
  const at = TIMES[table];
  async function find(rows: string, key: string, parts: readonly SqlValue[][]) {
    const sql = `SELECT json_group_array(json_array(rowid, ${at})) AS found FROM ${rows}
      WHERE ${where} AND ${key} >= ?${params.length + 1} AND ${key} < ?${params.length + 2}`;
    return newestFirst(await inTurn(parts, (part) => db.all<FoundRows>(sql, [...params, ...part])));
  }
  if (period.from || (period.to ?? END) !== END) return find(table, at, await partsOf(db, table, period));
  // The whole table is read faster without an index.
  const { last } = await readRow<{ last: number }>(db, `SELECT ifnull(max(rowid), 0) AS last FROM ${table}`);
  const count = Math.ceil((last + 1) / PART);
  const parts = Array.from({ length: count }, (_, index) => [index * PART, (index + 1) * PART]);
  return find(`${table} NOT INDEXED`, 'rowid', parts);
}

export function newestFirst(parts: readonly FoundRows[]): number[] {
  return parts
    .flatMap(({ found }): [rowid: number, at: string][] => JSON.parse(found))
    .sort(([row, at], [other, then]) => (at === then ? other - row : at < then ? 1 : -1))
    .map(([rowid]) => rowid);
}

/**
 * Divides a period with many rows. Most were added in the order of their time, so the time of every 2000th row is a good
 * place.
 */
async function partsOf(db: AppDbTx, table: LongTable, { from = '', to = END }: Period): Promise<string[][]> {
  const at = TIMES[table];
  const samples = await db.all<{ at: string }>(
    `WITH RECURSIVE samples (position, at) AS (
      SELECT (SELECT max(rowid) FROM ${table}), '' WHERE EXISTS (
        SELECT 1 FROM ${table} WHERE ${at} >= ?1 AND ${at} < ?2 LIMIT 1 OFFSET ${MANY}
      )
      UNION ALL
      SELECT rowid, ${at} FROM samples JOIN ${table} ON rowid = (
        SELECT max(rowid) FROM ${table} WHERE rowid <= position - ${PART}
      )
    )
    SELECT DISTINCT at FROM samples WHERE at > ?1 AND at < ?2 ORDER BY at`,
    [from, to],
  );
  const times = [from, ...samples.map((sample) => sample.at), to];
  return times.slice(1).map((end, index) => [times[index] ?? from, end]);
}

/** Runs a statement for a long list, such as ids, with some of it at a time, as JSON in the last value. */
export async function lookUp<Row>(
  db: AppDbTx,
  sql: string,
  params: readonly SqlValue[],
  list: readonly unknown[],
  atOnce: number,
): Promise<Row[]> {
  const parts = Array.from({ length: Math.ceil(list.length / atOnce) }, (_, index) =>
    list.slice(index * atOnce, (index + 1) * atOnce),
  );
  return inTurn(parts, (part) => db.all<Row>(sql, [...params, JSON.stringify(part)]));
}
