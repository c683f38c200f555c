/** For FROM: the lots that have stock and expire, each with its `days` left from the day that is bound. */
export const EXPIRING_LOTS = `(
  SELECT rowid AS position, *, julianday(expiry_date) - julianday(?) AS days
  FROM product_batches WHERE qty_remaining > 0 AND expiry_date IS NOT NULL
)`;
