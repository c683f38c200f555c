import type { AppDb, AppDbTx } from './AppDb';

/** Returns the result of the body once it is committed. */
export async function inTransaction<T>(db: AppDb, body: (tx: AppDbTx) => Promise<T>): Promise<T> {
  const results: T[] = [];
  await db.transaction(async (tx) => {
    results.push(await body(tx));
  });
  // A committed transaction ran its body once, to the end.
  return results[0] as T;
}
