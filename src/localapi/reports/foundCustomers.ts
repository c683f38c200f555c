/** The condition on `customer_id` that a search for a customer's name or number sets. */
export function customerFoundSql(pattern: string): string {
  return `customer_id IN (
    SELECT id FROM customers WHERE concat_ws(char(10), name, customer_no) LIKE ${pattern} ESCAPE '!'
  )`;
}
