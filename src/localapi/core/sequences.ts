import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { getKv, setKv } from '@/devicedb/kv';

/** The next document number of a prefix, such as SI-000001. If the document fails, its number is used again. */
export async function nextRefTx(tx: AppDbTx, prefix: string, width = 6): Promise<string> {
  const key = `seq:${prefix}`;
  const next = (Number.parseInt((await getKv(tx, key)) ?? '', 10) || 0) + 1;
  await setKv(tx, key, String(next));
  return `${prefix}-${String(next).padStart(width, '0')}`;
}

/** The same in a transaction of its own. If the document fails afterwards, its number is skipped. */
export async function nextRef(db: AppDb, prefix: string, width = 6): Promise<string> {
  return inTransaction(db, (tx) => nextRefTx(tx, prefix, width));
}
