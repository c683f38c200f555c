import { exactCodeMatch, type ProductModel } from '@/client/products/ProductModel';
import { fetchProducts } from '@/client/products/products';
import { barcodeKey } from '@/rules/barcode';

/** Products that a delivery can hold. Variants have no stock of their own here. */
export async function searchReceivable(search: string, perPage: number): Promise<ProductModel[]> {
  const { rows } = await fetchProducts({ search, page: 1, perPage });
  return rows.filter(({ hasVariants }) => !hasVariants);
}

/** The product that bears the code, typed or scanned. */
export async function lookupCode(code: string): Promise<ProductModel | null> {
  // The shorter spelling is part of the longer one, so the search finds either.
  const wanted = barcodeKey(code);
  return wanted === '' ? null : exactCodeMatch(await searchReceivable(wanted, 10), wanted);
}
