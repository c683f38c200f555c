/** The condition on `customers` for a search by name or number. */
export function nameFoundSql(pattern: string): string {
  return `concat_ws(char(10), name, customer_no) LIKE ${pattern} ESCAPE '!'`;
}

/** The same on a `customer_id`. */
export function customerFoundSql(pattern: string): string {
  return `customer_id IN (SELECT id FROM customers WHERE ${nameFoundSql(pattern)})`;
}
