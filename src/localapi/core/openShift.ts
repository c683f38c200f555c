import type { AppDbTx } from '@/devicedb/AppDb';

/** The open shift, to which payments, orders and returns are assigned. */
export const OPEN_SHIFT_SQL =
  "(SELECT id FROM shifts WHERE status = 'open' ORDER BY opened_at DESC, rowid DESC LIMIT 1)";

export async function getOpenShiftId(db: AppDbTx): Promise<string | null> {
  const [shift] = await db.all<{ id: string | null }>(`SELECT ${OPEN_SHIFT_SQL} AS id`);
  return shift?.id ?? null;
}
