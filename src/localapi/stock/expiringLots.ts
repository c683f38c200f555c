/** For FROM: lots with stock and an expiry date, each with the `days` left from the business day `today`. */
export function expiringLotsSql(today: string): string {
  return `(
    SELECT rowid AS position, *, julianday(expiry_date) - julianday(${today}) AS days
    FROM product_batches WHERE qty_remaining > 0 AND expiry_date IS NOT NULL
  )`;
}
