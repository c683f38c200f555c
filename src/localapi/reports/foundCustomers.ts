/** The condition on `customer_id` for a search by a customer's name or number. */
export function customerFoundSql(pattern: string): string {
  return `customer_id IN (
    SELECT id FROM customers WHERE concat_ws(char(10), name, customer_no) LIKE ${pattern} ESCAPE '!'
  )`;
}
