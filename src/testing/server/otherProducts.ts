import type { AppDb, AppDbTx } from '@/devicedb/AppDb';

/** The columns of `products` for a view. Some of them have other values there. */
export async function productColumns(db: AppDb, other: Record<string, string>): Promise<string> {
  const columns = await db.all<{ name: string }>('SELECT name FROM pragma_table_info(?)', ['products']);
  return columns.map(({ name }) => `${other[name] ?? `products.${name}`} AS ${name}`).join(', ');
}

/** The same database, but its products are read from such a view. */
export function withProducts(db: AppDb, view: string): AppDb {
  const reading = (tx: AppDbTx): AppDbTx => ({
    run: (sql, params) => tx.run(sql, params),
    all: (sql, params) => tx.all(sql.replaceAll(/(?<=\b(FROM|JOIN) )products\b/g, `(${view}) AS products`), params),
  });
  return {
    ...reading(db),
    exec: (script) => db.exec(script),
    transaction: (body) => db.transaction((tx) => body(reading(tx))),
    snapshot: (body) => db.snapshot((tx) => body(reading(tx))),
    replaceData: (body) => db.replaceData(body),
  };
}
