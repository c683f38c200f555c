import type { SqlValue } from '@/platform/database/driver';

import type { AppDbTx } from './AppDb';

/** Table and column names come from the code, never from a caller, because they become SQL. */
type Columns = Record<string, SqlValue>;

/** Columns that aren't named get the table's default. */
export async function insertRow(tx: AppDbTx, table: string, row: Columns): Promise<void> {
  const columns = Object.keys(row);
  await tx.run(
    `INSERT INTO ${table} (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`,
    Object.values(row),
  );
}

/** Writes these columns of the row with this id, and leaves the others unchanged. */
export async function saveRow(tx: AppDbTx, table: string, id: string, changes: Columns): Promise<void> {
  const columns = Object.keys(changes).map((column) => `${column} = ?`);
  await tx.run(`UPDATE ${table} SET ${columns.join(', ')} WHERE id = ?`, [...Object.values(changes), id]);
}
