import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { recordOf } from '@/client/http/recordOf';
import type { ProductPayload } from '@/rules/productDraft';
import { num, pageOf, record, rows, text, type Page } from '@/rules/wire';

import { mapProduct, type ProductModel } from './ProductModel';

interface ProductQuery {
  page?: number;
  perPage?: number;
  search?: string;
  categoryId?: string;
}

export async function fetchProducts(query: ProductQuery = {}): Promise<Page<ProductModel>> {
  const { page = 1, perPage = 20, search, categoryId } = query;
  const params = { page, per_page: perPage, search: search || undefined, category_id: categoryId || undefined };
  const { data } = await api.get<unknown>(EP.PRODUCTS.LIST, { params });
  return pageOf(data, mapProduct);
}

export async function fetchProduct(id: string): Promise<ProductModel> {
  const { data } = await api.get<unknown>(EP.PRODUCTS.ONE(id));
  return mapProduct(recordOf(data));
}

/** Whether a product other than this one has the name. */
export async function productNameExists(name: string, exceptId?: string): Promise<boolean> {
  const params = { name_exact: name, per_page: 5, picker: true };
  const { data } = await api.get<unknown>(EP.PRODUCTS.LIST, { params });
  return rows(record(data).data).some(({ id }) => text(id) !== exceptId);
}

export async function saveProduct(payload: ProductPayload, id?: string): Promise<ProductModel> {
  const { data } = await (id === undefined
    ? api.post<unknown>(EP.PRODUCTS.LIST, payload)
    : api.put<unknown>(EP.PRODUCTS.ONE(id), payload));
  return mapProduct(recordOf(data));
}

/** A "soft" deletion keeps the product out of sight, for its history. */
export async function deleteProduct(id: string): Promise<'soft' | 'hard'> {
  const { data } = await api.delete<unknown>(EP.PRODUCTS.ONE(id));
  return record(data).mode === 'soft' ? 'soft' : 'hard';
}

export interface BulkDeleteResult {
  deleted: number;
  skipped: { id: string; name: string; reason: string }[];
}

export async function bulkDeleteProducts(ids: readonly string[]): Promise<BulkDeleteResult> {
  const { data } = await api.post<unknown>(EP.PRODUCTS.BULK_DELETE, { ids });
  const { deleted_count: deleted, skipped } = record(data);
  return {
    deleted: num(deleted),
    skipped: rows(skipped).map(({ id, name, reason }) => ({ id: text(id), name: text(name), reason: text(reason) })),
  };
}

/** The result is how many products went into the target. */
export async function mergeProducts(targetId: string, sourceIds: readonly string[]): Promise<number> {
  const { data } = await api.post<unknown>(EP.PRODUCTS.MERGE, { target_id: targetId, source_ids: sourceIds });
  return num(record(data).merged);
}
