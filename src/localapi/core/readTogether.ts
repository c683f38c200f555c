import type { AppDbTx } from '@/devicedb/AppDb';

/**
 * For figures that take several statements and have to match each other. If something is written while they are read,
 * they are read again, up to three times in all.
 */
export async function readTogether<T>(db: AppDbTx, read: () => Promise<T>, tries = 3): Promise<T> {
  const countChanges = async () => JSON.stringify(await db.all('SELECT total_changes()'));
  const before = await countChanges();
  const answer = await read();
  return tries === 1 || (await countChanges()) === before ? answer : readTogether(db, read, tries - 1);
}
