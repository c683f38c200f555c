/**
 * By how much someone would owe more than they may. Null stands for no limit, 0 for no credit at all. The amounts are
 * all in pesos or all in centavos.
 */
export function overLimitBy(limit: number | null, owed: number): number {
  return limit === null ? 0 : Math.max(0, owed - limit);
}
