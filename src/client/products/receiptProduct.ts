let left: string | null = null;

/** The product form leaves the product that it was opened for from a delivery. */
export function setReceiptProduct(id: string): void {
  left = id;
}

/** Returned only once: the delivery takes the product when it is shown again. */
export function takeReceiptProduct(): string | null {
  const id = left;
  left = null;
  return id;
}
