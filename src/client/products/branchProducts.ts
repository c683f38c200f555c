import { allPages } from '@/client/http/allPages';
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { putChanges, type Edited } from '@/client/http/putChanges';
import { amountOf } from '@/rules/amountOf';
import type { Pesos } from '@/rules/money';
import type { BranchProductRecord } from '@/rules/records/CatalogueRecords';
import { nameOf, num, numOrNull, pageOf, record, str, text, type Page } from '@/rules/wire';

/** A product as the session's branch sells it. Prices are in pesos. */
export interface BranchProductModel {
  /** The product's. */
  id: string;
  name: string;
  sku: string | null;
  category: string | null;
  defaultPrice: Pesos;
  /** Null where the branch sells at the default price. */
  branchPrice: Pesos | null;
  effectivePrice: Pesos;
  isActive: boolean;
  notes: string | null;
}

/** What a branch may decide about a product, as its form holds it. */
export interface BranchProductDraft {
  id: string;
  name: string;
  /** Empty for the default price. */
  price: string;
  isActive: boolean;
  notes: string;
}

interface BranchProductQuery {
  page: number;
  search: string;
  categoryId?: string;
  /** "1" or "0", or empty for all. */
  active?: string;
}

export async function fetchBranchProducts(query: BranchProductQuery): Promise<Page<BranchProductModel>> {
  const { page, search, categoryId, active } = query;
  const params = {
    page,
    per_page: 20,
    search: search || undefined,
    category_id: categoryId || undefined,
    is_active: active || undefined,
  };
  return pageOf((await api.get<unknown>(EP.PRODUCTS.BRANCH, { params })).data, mapBranchProduct);
}

export async function updateBranchProduct(draft: Edited<BranchProductDraft>): Promise<void> {
  await putChanges(EP.PRODUCTS.BRANCH_ONE(draft.id), draft, branchProductBody, {
    read: async ({ id, name }) => {
      const namesakes = await allPages((page) => fetchBranchProducts({ page, search: name }));
      return namesakes.map(branchProductDraft).find((product) => product.id === id);
    },
  });
}

function branchProductBody({ price, isActive, notes }: BranchProductDraft) {
  return { selling_price: amountOf(price), is_active: isActive, notes: notes.trim() || null };
}

export async function removeBranchProduct(id: string): Promise<void> {
  await api.delete(EP.PRODUCTS.BRANCH_ONE(id));
}

/** Tells how many are new to the branch. */
export async function bulkAssignBranchProducts(productIds: readonly string[]): Promise<number> {
  const { data } = await api.post<unknown>(EP.PRODUCTS.BRANCH_BULK, { product_ids: productIds });
  return num(record<{ assigned_count: number }>(data).assigned_count);
}

export function mapBranchProduct(wire: unknown): BranchProductModel {
  const row = record<BranchProductRecord>(wire);
  const product = record(row.product);
  const defaultPrice = num(product.selling_price);
  const branchPrice = numOrNull(row.selling_price);
  return {
    id: text(row.product_id) || text(product.id),
    name: text(product.name),
    sku: str(product.sku),
    category: nameOf(product.category),
    defaultPrice,
    branchPrice,
    effectivePrice: numOrNull(row.effective_price) ?? branchPrice ?? defaultPrice,
    isActive: row.is_active !== false,
    notes: str(row.notes),
  };
}

export function branchProductDraft({ id, name, branchPrice, isActive, notes }: BranchProductModel): BranchProductDraft {
  return { id, name, price: String(branchPrice ?? ''), isActive, notes: notes ?? '' };
}
