import { exactCodeMatch } from '@/client/products/exactCodeMatch';
import type { ProductModel } from '@/client/products/products';
import { fetchProducts } from '@/client/products/products';

/** Products that a delivery can hold. Variants have no stock of their own here. */
export async function searchReceivable(search: string, perPage: number): Promise<ProductModel[]> {
  const { rows } = await fetchProducts({ search, page: 1, perPage });
  return rows.filter(({ hasVariants }) => !hasVariants);
}

/** The product that bears the code, typed or scanned. */
export async function lookupCode(code: string): Promise<ProductModel | null> {
  const wanted = code.trim();
  return wanted === '' ? null : exactCodeMatch(await searchReceivable(wanted, 10), wanted);
}
