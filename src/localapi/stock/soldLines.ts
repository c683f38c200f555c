/** For FROM: the lines of the completed sales that meet a condition on their time. */
export function soldLinesSql(time: string): string {
  return `pos_transaction_items NOT INDEXED
    WHERE ${sinceFirstSaleSql('pos_transaction_items', time)}
    AND transaction_id IN (SELECT id FROM pos_transactions WHERE ${time} AND status = 'completed')`;
}

/**
 * The condition that leaves out what was written before the first sale that meets a condition on its time. Sales are
 * written one after the other, each together with its lines and payments, so those of all such sales stand behind its
 * first: one stretch of the table, where an index would jump to a page for each row. The plus has that first sale looked
 * up by its time: without it, SQLite walks through all sales before it.
 */
export function sinceFirstSaleSql(table: 'pos_transaction_items' | 'pos_payments', time: string): string {
  return `rowid >= (
      SELECT ifnull((SELECT min(rowid) FROM ${table} WHERE transaction_id = first.id), 0)
      FROM pos_transactions first WHERE rowid = (SELECT min(+rowid) FROM pos_transactions WHERE ${time})
    )`;
}
