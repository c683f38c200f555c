import type { AppDb, AppDbTx } from '@/devicedb/AppDb';

/** The columns of a table for a view. Some of them have other values there. */
export async function columnsOf(db: AppDb, table: string, other: Record<string, string>): Promise<string> {
  const columns = await db.all<{ name: string }>('SELECT name FROM pragma_table_info(?)', [table]);
  return columns.map(({ name }) => `${other[name] ?? `${table}.${name}`} AS ${name}`).join(', ');
}

/** The same database, but a table is read from such a view. */
export function withView(db: AppDb, table: string, view: string): AppDb {
  const named = new RegExp(`(?<=\\b(FROM|JOIN) )${table}\\b`, 'g');
  const reading = (tx: AppDbTx): AppDbTx => ({
    run: (sql, params) => tx.run(sql, params),
    all: (sql, params) => tx.all(sql.replaceAll(named, `(${view}) AS ${table}`), params),
  });
  return {
    ...reading(db),
    exec: (script) => db.exec(script),
    transaction: (body) => db.transaction((tx) => body(reading(tx))),
    snapshot: (body) => db.snapshot((tx) => body(reading(tx))),
    replaceData: (body) => db.replaceData(body),
  };
}
