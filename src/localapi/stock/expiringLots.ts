/** Lots with stock, and the days that each still has from the bound one on. */
export const EXPIRING_LOTS = `(
  SELECT rowid AS position, *, julianday(expiry_date) - julianday(?) AS days
  FROM product_batches WHERE qty_remaining > 0 AND expiry_date IS NOT NULL
)`;
