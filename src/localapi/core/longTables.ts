import type { AppDbTx } from '@/devicedb/AppDb';
import type { SqlValue } from '@/platform/database/driver';

import { countRows } from './readPage';
import { readRow } from './readRow';

/** A cheap phone reads this many rows in less than 100 milliseconds. */
export const PART = 2000;

/**
 * The newest rows among fewer than this many are found by sorting them. Among more, it is faster to go through the table
 * from the newest row back.
 */
export const MANY = 5000;

/**
 * Reads a long table in parts, so that a sale only has to wait for one of them. The SQL has to end with
 * `rowid > ? AND rowid <= ?`, which selects a part.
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

/** The same for the rows up to a certain one. */
export async function readUpTo<Row>(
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

/** The same, but starts with the newest part and stops as soon as there are enough rows. */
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
 * For figures that take several statements and have to match each other. If something is written while they are read,
 * they are read again, up to three times in all.
 */
export async function readTogether<T>(db: AppDbTx, read: () => Promise<T>, tries = 3): Promise<T> {
  const before = await countChanges(db);
  const answer = await read();
  return tries === 1 || (await countChanges(db)) === before ? answer : readTogether(db, read, tries - 1);
}

/** The number of rows that were written, changed or deleted since the database was opened. */
export async function countChanges(db: AppDbTx): Promise<number> {
  const { changes } = await readRow<{ changes: number }>(db, 'SELECT total_changes() AS changes');
  return changes;
}

/** Runs a statement for a long list of values, such as ids, with some of them at a time as JSON in its last value. */
export async function lookUp<Row>(
  db: AppDbTx,
  sql: string,
  params: readonly SqlValue[],
  values: readonly SqlValue[],
  atOnce: number,
): Promise<Row[]> {
  const parts = Array.from({ length: Math.ceil(values.length / atOnce) }, (_, index) =>
    values.slice(index * atOnce, (index + 1) * atOnce),
  );
  return (await Promise.all(parts.map((part) => db.all<Row>(sql, [...params, JSON.stringify(part)])))).flat();
}

export async function lastRow(db: AppDbTx, table: string): Promise<number> {
  const { last } = await readRow<{ last: number }>(db, `SELECT ifnull(max(rowid), 0) AS last FROM ${table}`);
  return last;
}

/**
 * Counts the rows of a long table that match a condition, and returns a condition that selects the same rows faster, with
 * its values.
 */
export async function findRows(db: AppDbTx, table: string, where: string, params: SqlValue[]) {
  const plan = `EXPLAIN QUERY PLAN SELECT count(*) FROM ${table} WHERE ${where}`;
  const steps = await db.all<{ detail: string }>(plan, params);
  // Only without an index is there a reason to read in parts. A subquery that SQLite stores first would be run again for
  // each part.
  const isCut = steps[0]?.detail === `SCAN ${table}` && !steps.some(({ detail }) => detail.startsWith('MATERIALIZE'));
  if (!isCut) {
    const total = await countRows(db, `${table} WHERE ${where}`, params);
    return { total, where: total < MANY ? `rowid IN (SELECT rowid FROM ${table} WHERE ${where})` : where, params };
  }
  const parts = await readInParts<{ count: number; newest: number | null; positions: string }>(
    db,
    table,
    `SELECT count(*) AS count, max(rowid) AS newest, json_group_array(rowid) AS positions
    FROM ${table} NOT INDEXED WHERE (${where}) AND rowid > ? AND rowid <= ?`,
    params,
  );
  const total = parts.reduce((sum, { count }) => sum + count, 0);
  if (total >= MANY) {
    // All of them may be years old. With this limit, SQLite skips newer rows without reading them.
    const newest = Math.max(...parts.map((part) => part.newest ?? 0));
    return { total, where: `(${where}) AND rowid <= ?`, params: [...params, newest] };
  }
  const positions = parts.flatMap((part) => JSON.parse(part.positions));
  return { total, where: 'rowid IN (SELECT value FROM json_each(?))', params: [JSON.stringify(positions)] };
}
