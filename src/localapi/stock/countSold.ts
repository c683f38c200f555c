import type { AppDbTx } from '@/devicedb/AppDb';
import { givenFilters } from '@/localapi/core/givenFilters';
import { countRows } from '@/localapi/core/readPage';
import { readRow } from '@/localapi/core/readRow';

/** The ledger, for FROM, to read only rows that match BESIDE_SALES. */
export const LEDGER_BESIDE_SALES = 'inventory_transactions INDEXED BY idx_inv_txn_ref';

/**
 * The condition for movements that weren't caused by a sale or an order. Those make up most of the ledger and only
 * cause movements of the type 'sale', so all other types are found without reading them.
 */
export const BESIDE_SALES = `(
  reference_type IS NULL OR reference_type < 'order' OR reference_type > 'pos_transaction'
  OR (reference_type > 'order' AND reference_type < 'pos_transaction')
)`;

/**
 * Counts the movements of a period by a condition on their type that includes all sales, by subtracting the few others.
 * The app never deletes a movement, so the last row's number is the length of the ledger. It is only a little too high
 * if a damaged backup has lost some rows.
 */
export async function countSold(db: AppDbTx, types: string, period: { from?: string; to?: string }): Promise<number> {
  const { where, params } = givenFilters([
    ['transacted_at >= ?', period.from],
    ['transacted_at < ?', period.to],
  ]);
  const rows = where === 'TRUE' ? 'ifnull(max(rowid), 0)' : 'count(*)';
  const [{ all }, others] = await Promise.all([
    readRow<{ all: number }>(db, `SELECT ${rows} AS "all" FROM inventory_transactions WHERE ${where}`, params),
    countRows(db, `${LEDGER_BESIDE_SALES} WHERE NOT (${types}) AND ${BESIDE_SALES} AND ${where}`, params),
  ]);
  return all - others;
}
