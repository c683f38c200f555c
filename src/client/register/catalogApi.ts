import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { canSell } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import type { DiscountSyncPage } from '@/rules/records/DiscountTypeRecord';
import type { ProductSyncPage } from '@/rules/records/PosCatalogProduct';
import { isLocalBackend } from '@/rules/activeMode';
import { str } from '@/rules/wire';

import { fetchPriceSnapshot } from './sales';

export type CatalogApi = typeof catalogApi;

export const catalogApi = {
  /** Empty where no sale has to name its price list: on a device of its own, and for people who only take orders. */
  async getPriceListId(): Promise<string> {
    return isLocalBackend() || !canSell(useTerminalAuth.getState().user) ? '' : (await fetchPriceSnapshot()).id;
  },
  /** Without a moment it pages through everything that is sold. */
  getCatalogSyncPage: (since: string, page: number, perPage = 100) =>
    fetchPage<ProductSyncPage>(EP.POS.PRODUCTS_SYNC, { page, per_page: perPage, ...(since !== '' && { since }) }),
  getCatalogByIds: (ids: readonly string[]) => fetchPage<ProductSyncPage>(EP.POS.PRODUCTS_SYNC, { ids }),
  getDiscountTypesSync: (since: string) => fetchPage<DiscountSyncPage>(EP.DISCOUNT_TYPES_SYNC, { since }),
};

/** A row without an id could be neither stored nor sold. */
async function fetchPage<T extends ProductSyncPage | DiscountSyncPage>(path: string, params: object): Promise<T> {
  const { data: page } = await api.get<T>(path, { params });
  if (![page.data, page.removed_ids].every(Array.isArray)) throw new Error('The reply is no page of the catalogue.');
  return { ...page, data: page.data.filter((row: { id?: unknown } | null) => str(row?.id) !== null) };
}
