/** For FROM: the lots that have stock and expire, each with its `days` left from the business day `today`. */
export function expiringLotsSql(today: string): string {
  return `(
    SELECT rowid AS position, *, julianday(expiry_date) - julianday(${today}) AS days
    FROM product_batches WHERE qty_remaining > 0 AND expiry_date IS NOT NULL
  )`;
}
