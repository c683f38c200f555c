import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import type { DiscountSyncPage } from '@/rules/DiscountTypeRecord';
import type { ProductSyncPage } from '@/rules/PosCatalogProduct';

export type CatalogApi = typeof catalogApi;

export const catalogApi = {
  /** Without a moment it pages through everything that is sold. */
  async getCatalogSyncPage(since: string | null, page: number, perPage = 100): Promise<ProductSyncPage> {
    const params = { page, per_page: perPage, ...(since && { since }) };
    return (await api.get<ProductSyncPage>(EP.POS.PRODUCTS_SYNC, { params })).data;
  },
  async getCatalogByIds(ids: readonly string[]): Promise<ProductSyncPage> {
    return (await api.get<ProductSyncPage>(EP.POS.PRODUCTS_SYNC, { params: { ids } })).data;
  },
  async getDiscountTypesSync(since: string): Promise<DiscountSyncPage> {
    return (await api.get<DiscountSyncPage>(EP.DISCOUNT_TYPES_SYNC, { params: { since } })).data;
  },
};
