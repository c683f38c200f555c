import { exactCodeMatch } from '@/client/products/exactCodeMatch';
import type { ProductModel } from '@/client/products/products';
import { fetchProducts } from '@/client/products/products';

/** What products are looked for. */
export type SearchPurpose = 'delivery' | 'count';

const FIND = { delivery: searchReceivable, count: searchCountable };
const PER_PAGE = { delivery: 8, count: 10 };

/** Products that a delivery can hold. Variants have no stock of their own there. */
async function searchReceivable(search: string, perPage: number): Promise<ProductModel[]> {
  return (await searchCountable(search, perPage)).filter(({ hasVariants }) => !hasVariants);
}

/** A count asks for the variant next. */
async function searchCountable(search: string, perPage: number): Promise<ProductModel[]> {
  return (await fetchProducts({ search, page: 1, perPage })).rows;
}

export function searchProducts(search: string, purpose: SearchPurpose): Promise<ProductModel[]> {
  return FIND[purpose](search, PER_PAGE[purpose]);
}

/** The product that bears the code, typed or scanned. */
export async function lookupCode(code: string, purpose: SearchPurpose): Promise<ProductModel | null> {
  const wanted = code.trim();
  return wanted === '' ? null : exactCodeMatch(await FIND[purpose](wanted, 10), wanted);
}
