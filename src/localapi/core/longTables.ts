import type { AppDbTx } from '@/devicedb/AppDb';
import type { SqlValue } from '@/platform/database/driver';

import { countRows } from './readPage';
import { readRow } from './readRow';

/** So many rows take a cheap phone less than 100 milliseconds. */
const PART = 2000;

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
  const count = Math.ceil((await lastRow(db, table)) / part);
  const starts = Array.from({ length: count }, (_, index) => index * part);
  const rows = await Promise.all(starts.map((from) => db.all<Row>(sql, [...params, from, from + part])));
  return rows.flat();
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

const running = new WeakMap<AppDbTx, Map<string, Promise<string>>>();

/**
 * The columns of all matching rows as one JSON text, which `columnsSql` gives to another statement. The requests of one
 * page share what they read at the same time, unless something was written since it began.
 */
export async function readColumns(
  db: AppDbTx,
  table: string,
  columns: readonly string[],
  where: string,
): Promise<string> {
  const sql = `SELECT json_group_array(json_array(${columns.join(', ')})) AS rows
    FROM ${table} NOT INDEXED WHERE ${where} AND rowid > ? AND rowid <= ?`;
  const { changes } = await readRow<{ changes: number }>(db, 'SELECT total_changes() AS changes');
  const key = `${changes} ${sql}`;
  const shared = running.get(db) ?? new Map<string, Promise<string>>();
  running.set(db, shared);
  const reading = shared.get(key) ?? readLists(db, table, sql).finally(() => shared.delete(key));
  shared.set(key, reading);
  return reading;
}

async function readLists(db: AppDbTx, table: string, sql: string): Promise<string> {
  const parts = await readInParts<{ rows: string }>(db, table, sql);
  const rows = parts.map((part) => part.rows.slice(1, -1)).filter((part) => part !== '');
  return `[${rows.join(',')}]`;
}

/** For FROM: what `readColumns` has read, from a numbered placeholder. */
export function columnsSql(columns: readonly string[], placeholder: string): string {
  const values = columns.map((column, index) => `value ->> ${index} AS ${column}`);
  return `(SELECT key AS rowid, ${values.join(', ')} FROM json_each(${placeholder}))`;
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
