import { exactCodeMatch } from '@/client/products/exactCodeMatch';
import type { ProductModel } from '@/client/products/products';
import { fetchProducts } from '@/client/products/products';

/** What the products are searched for. */
export type SearchPurpose = 'delivery' | 'count';

const FIND = { delivery: searchReceivable, count: searchCountable };
const PER_PAGE = { delivery: 8, count: 10 };

/** Products that a delivery can contain: none with variants, which it can't tell apart. */
async function searchReceivable(search: string, perPage: number): Promise<ProductModel[]> {
  return (await searchCountable(search, perPage)).filter(({ hasVariants }) => !hasVariants);
}

/** Includes products with variants: a count asks next which one is meant. */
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
