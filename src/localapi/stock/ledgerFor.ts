/** Of so many rows or more, a page is found faster by walking the ledger in time than by sorting them all. */
const MANY = 5000;

/** The ledger, for FROM, to read a page of this many matching rows in the order of their time. */
export function ledgerFor(matches: number): string {
  return matches < MANY ? 'inventory_transactions' : 'inventory_transactions INDEXED BY idx_inv_txn_at';
}
