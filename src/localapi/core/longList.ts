import type { AppDbTx } from '@/devicedb/AppDb';

import { countChanges, lastRow, readUpTo } from './longTables';

/** A cheap phone reads this many rows in less than 100 milliseconds if the statement needs no other table. */
const LARGE_PART = 8000;

/**
 * Some rows of a long table, for use in another statement. `columns` has the SQL of each column under the name that the
 * other statement gives it.
 */
export interface LongList {
  table: string;
  columns: Readonly<Record<string, string>>;
  where: string;
}

/** The lists that were read, each with the number of changes that the database had seen by then. */
const kept = new WeakMap<AppDbTx, Map<string, { changes: number; rows: Promise<string> }>>();

/**
 * Reads the rows of a list in parts and returns them as JSON. The other statement takes this text as a value and reads it
 * with `listSql`. As long as nothing is written to the database, the same text is returned again.
 */
export async function readList(db: AppDbTx, { table, columns, where }: LongList): Promise<string> {
  const sql = `SELECT json_group_array(json_array(${Object.values(columns).join(', ')})) AS rows
    FROM ${table} NOT INDEXED WHERE ${where} AND rowid > ? AND rowid <= ?`;
  const [changes, last] = await Promise.all([countChanges(db), lastRow(db, table)]);
  const lists = kept.get(db) ?? new Map<string, { changes: number; rows: Promise<string> }>();
  kept.set(db, lists);
  const before = lists.get(sql);
  if (before?.changes === changes) return before.rows;
  // The other statement reads the newest rows from the table itself. In a small shop, these are all rows.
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

/** A list for FROM. `placeholder` is a numbered one, such as `?2`, whose value is the text from `readList`. */
export function listSql({ table, columns, where }: LongList, placeholder: string): string {
  const names = Object.keys(columns);
  // SQLite only uses an index to join ids if it knows that they are text.
  const read = names.map((name, index) =>
    name.endsWith('id') ? `CAST(value ->> ${index} AS TEXT) AS ${name}` : `value ->> ${index} AS ${name}`,
  );
  return `(
    SELECT key AS rowid, ${read.join(', ')} FROM json_each(${placeholder}, '$.rows')
    UNION ALL SELECT rowid, ${Object.values(columns).join(', ')} FROM ${table} NOT INDEXED
    WHERE ${where} AND rowid > ${placeholder} ->> 'last'
  )`;
}
