import type { AppDbTx } from '@/devicedb/AppDb';

/** The shift that payments, orders and returns belong to while it is open. */
export const OPEN_SHIFT_SQL =
  "(SELECT id FROM shifts WHERE status = 'open' ORDER BY opened_at DESC, rowid DESC LIMIT 1)";

export async function getOpenShiftId(db: AppDbTx): Promise<string | null> {
  const [shift] = await db.all<{ id: string | null }>(`SELECT ${OPEN_SHIFT_SQL} AS id`);
  return shift?.id ?? null;
}
