import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { getKv, setKv } from '@/devicedb/kv';

/** The next document number of a prefix, such as SI-000001. A document that fails gives its number back. */
export async function nextRefTx(tx: AppDbTx, prefix: string, width = 6): Promise<string> {
  const key = `seq:${prefix}`;
  const next = (Number.parseInt((await getKv(tx, key)) ?? '', 10) || 0) + 1;
  await setKv(tx, key, String(next));
  return `${prefix}-${String(next).padStart(width, '0')}`;
}

/** The same in a transaction of its own: a document that fails afterwards leaves a gap. */
export async function nextRef(db: AppDb, prefix: string, width = 6): Promise<string> {
  return inTransaction(db, (tx) => nextRefTx(tx, prefix, width));
}
