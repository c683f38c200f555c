import type { AppDbTx } from '@/devicedb/AppDb';

/**
 * Now, but later than the closing of a closed shift: its count must not change, whatever is paid or voided later, even
 * if the clock has been set back since.
 */
export async function momentForShift(db: AppDbTx, shiftId: string | null): Promise<string> {
  const now = new Date();
  if (shiftId === null) return now.toISOString();
  const [shift] = await db.all<{ closed_at: string | null }>('SELECT closed_at FROM shifts WHERE id = ?', [shiftId]);
  const closed = Date.parse(shift?.closed_at ?? '');
  return (closed >= now.getTime() ? new Date(closed + 1) : now).toISOString();
}
