import type { AppDbTx } from '@/devicedb/AppDb';
import type { SqlValue } from '@/platform/database/driver';

/** The row of a query that always returns one, such as a sum over a whole table. */
export async function readRow<Row>(db: AppDbTx, sql: string, params: readonly SqlValue[] = []): Promise<Row> {
  const [row] = await db.all<Row>(sql, params);
  if (!row) throw new Error('The query has no row.');
  return row;
}
