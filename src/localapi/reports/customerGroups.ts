import type { AppDbTx } from '@/devicedb/AppDb';
import type { SqlValue } from '@/platform/database/driver';

/** Lists of this length take a cheap phone about 100 milliseconds. */
const AT_ONCE = 400_000;

/**
 * Works out what customers owe at ?1 from a list of documents ?2, one group of customers after the other, so that a sale
 * gets its turn in between. Gives the rows of each group. The SQL contains `inGroupSql`, and further values from ?5 on.
 */
export async function readByCustomers<Row>(
  db: AppDbTx,
  sql: string,
  [asOf, documents]: readonly [string, string],
  params: readonly SqlValue[] = [],
): Promise<Row[][]> {
  // Ids begin with a random digit from 0 to f.
  const groups = Math.min(16, Math.ceil(documents.length / AT_ONCE));
  const starts = Array.from({ length: groups }, (_, group) => Math.floor((16 * group) / groups).toString(16));
  return Promise.all(
    starts.map((start, group) =>
      db.all<Row>(sql, [asOf, documents, group === 0 ? '' : start, starts[group + 1] ?? null, ...params]),
    ),
  );
}

/** Whether a customer belongs to the group that is read. */
export function inGroupSql(id: string): string {
  return `(${id} >= ?3 AND (?4 IS NULL OR ${id} < ?4))`;
}
