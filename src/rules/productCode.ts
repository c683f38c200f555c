/** The code that is shown beside a product's name. */
export function productCode(product?: { barcode?: string | null; sku?: string | null } | null): string | null {
  return product?.barcode || product?.sku || null;
}
