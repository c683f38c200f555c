import type { AppDbTx } from '@/devicedb/AppDb';
import type { SqlValue } from '@/platform/database/driver';

import { countRows } from './readPage';
import { readRow } from './readRow';

/** So many rows take a cheap phone less than 100 milliseconds. */
const PART = 2000;

/** The same for rows that are only picked by their own columns. */
const LARGE_PART = 8000;

/** For this many rows or more, going through the table by time finds a page faster than sorting. */
export const MANY = 5000;

/**
 * Reads a long table part by part, so that a sale gets its turn in between. The last two values of the SQL are the
 * bounds of a part: `rowid > ? AND rowid <= ?`.
 */
export async function readInParts<Row>(
  db: AppDbTx,
  table: string,
  sql: string,
  params: readonly SqlValue[] = [],
  part = PART,
): Promise<Row[]> {
  return readUpTo(db, await lastRow(db, table), sql, params, part);
}

async function readUpTo<Row>(
  db: AppDbTx,
  last: number,
  sql: string,
  params: readonly SqlValue[],
  part: number,
): Promise<Row[]> {
  const starts = Array.from({ length: Math.ceil(last / part) }, (_, index) => index * part);
  const parts = starts.map((from) => db.all<Row>(sql, [...params, from, Math.min(from + part, last)]));
  return (await Promise.all(parts)).flat();
}

/** The same from the newest part back, until there are enough rows. */
export async function readNewest<Row>(
  db: AppDbTx,
  table: string,
  sql: string,
  params: readonly SqlValue[],
  enough: number,
): Promise<Row[]> {
  const rows: Row[] = [];
  for (let to = await lastRow(db, table); to > 0 && rows.length < enough; to -= PART) {
    rows.push(...(await db.all<Row>(sql, [...params, to - PART, to])));
  }
  return rows.slice(0, enough);
}

/**
 * Reads again when something was written meanwhile: what belongs together must show one state. Where that happens all
 * the time, the third answer has to do.
 */
export async function readTogether<T>(db: AppDbTx, read: () => Promise<T>, tries = 3): Promise<T> {
  const before = await countChanges(db);
  const answer = await read();
  return tries === 1 || (await countChanges(db)) === before ? answer : readTogether(db, read, tries - 1);
}

async function countChanges(db: AppDbTx): Promise<number> {
  const { changes } = await readRow<{ changes: number }>(db, 'SELECT total_changes() AS changes');
  return changes;
}

/** Rows of a long table that another statement needs. The values of the columns are SQL. */
export interface LongList {
  table: string;
  columns: Readonly<Record<string, string>>;
  where: string;
}

/** What was read last of each list, and how many changes the database had seen by then. */
const kept = new WeakMap<AppDbTx, Map<string, { changes: number; rows: Promise<string> }>>();

/**
 * The rows of a list as one JSON text, which `listSql` gives to another statement. They are only read again when
 * something was written since.
 */
export async function readList(db: AppDbTx, { table, columns, where }: LongList): Promise<string> {
  const sql = `SELECT json_group_array(json_array(${Object.values(columns).join(', ')})) AS rows
    FROM ${table} NOT INDEXED WHERE ${where} AND rowid > ? AND rowid <= ?`;
  const [changes, last] = await Promise.all([countChanges(db), lastRow(db, table)]);
  const lists = kept.get(db) ?? new Map<string, { changes: number; rows: Promise<string> }>();
  kept.set(db, lists);
  const before = lists.get(sql);
  if (before?.changes === changes) return before.rows;
  // The newest are left to the other statement. In a small shop, those are all.
  const rows = readRows(db, sql, Math.max(0, last - LARGE_PART));
  lists.set(sql, { changes, rows });
  rows.catch(() => lists.delete(sql));
  return rows;
}

async function readRows(db: AppDbTx, sql: string, last: number): Promise<string> {
  const parts = await readUpTo<{ rows: string }>(db, last, sql, [], LARGE_PART);
  const rows = parts.map((part) => part.rows.slice(1, -1)).filter((part) => part !== '');
  return `{"last":${last},"rows":[${rows.join(',')}]}`;
}

/** For FROM: what `readList` has read, from a numbered placeholder, and all newer rows. */
export function listSql({ table, columns, where }: LongList, placeholder: string): string {
  const names = Object.keys(columns);
  // Without their type, SQLite would compare each id with each when it joins them.
  const read = names.map((name, index) =>
    name.endsWith('id') ? `CAST(value ->> ${index} AS TEXT) AS ${name}` : `value ->> ${index} AS ${name}`,
  );
  return `(
    SELECT key AS rowid, ${read.join(', ')} FROM json_each(${placeholder}, '$.rows')
    UNION ALL SELECT rowid, ${Object.values(columns).join(', ')} FROM ${table} NOT INDEXED
    WHERE ${where} AND rowid > ${placeholder} ->> 'last'
  )`;
}

async function lastRow(db: AppDbTx, table: string): Promise<number> {
  const { last } = await readRow<{ last: number }>(db, `SELECT ifnull(max(rowid), 0) AS last FROM ${table}`);
  return last;
}

/**
 * Counts the rows of a long table that match a condition. Also gives the condition that selects them fastest, with its
 * values.
 */
export async function findRows(db: AppDbTx, table: string, where: string, params: SqlValue[]) {
  const plan = `EXPLAIN QUERY PLAN SELECT count(*) FROM ${table} WHERE ${where}`;
  const steps = await db.all<{ detail: string }>(plan, params);
  // What the condition prepares for itself would be prepared again for each part.
  const isCut = steps[0]?.detail === `SCAN ${table}` && !steps.some(({ detail }) => detail.startsWith('MATERIALIZE'));
  if (!isCut) {
    const total = await countRows(db, `${table} WHERE ${where}`, params);
    return { total, where: total < MANY ? `rowid IN (SELECT rowid FROM ${table} WHERE ${where})` : where, params };
  }
  const parts = await readInParts<{ count: number; positions: string }>(
    db,
    table,
    `SELECT count(*) AS count, json_group_array(rowid) AS positions
    FROM ${table} NOT INDEXED WHERE (${where}) AND rowid > ? AND rowid <= ?`,
    params,
  );
  const total = parts.reduce((sum, { count }) => sum + count, 0);
  if (total >= MANY) return { total, where, params };
  const positions = parts.flatMap((part) => JSON.parse(part.positions));
  return { total, where: 'rowid IN (SELECT value FROM json_each(?))', params: [JSON.stringify(positions)] };
}
