/**
 * For FROM: the lines of the completed sales that meet a condition on their time. Sales are written one after the other,
 * each together with its lines, so all of them stand behind the first line of the first such sale: one stretch of the
 * table, where an index would jump to a page for each line.
 */
export function soldLinesSql(time: string): string {
  return `pos_transaction_items NOT INDEXED
    WHERE rowid >= (
      SELECT ifnull((SELECT min(rowid) FROM pos_transaction_items WHERE transaction_id = first.id), 0)
      FROM (SELECT id FROM pos_transactions WHERE ${time} ORDER BY +rowid LIMIT 1) first
    )
    AND transaction_id IN (SELECT id FROM pos_transactions WHERE ${time} AND status = 'completed')`;
}
