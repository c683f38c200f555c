import { catalogApi, type CatalogApi } from '@/client/register/catalogApi';
import { searchProducts } from '@/client/register/catalogueList';
import { CatalogSyncService } from '@/client/register/CatalogSyncService';
import { OfflineStore, openTerminalDb } from '@/client/register/OfflineStore';

import { fillShop } from './tools/fillShop';
import { measure } from './tools/measure';

await fillShop({ products: 20_000, sales: 100, orders: 100, customers: 10 });
const db = await openTerminalDb();
const store = await OfflineStore.open(db);
const openRegister = (api: CatalogApi) =>
  new CatalogSyncService(
    api,
    async () => store,
    () => 'main',
  );

const register = openRegister(catalogApi);
if (!(await register.sync())) throw new Error('The catalogue did not arrive.');
const { products } = register.lists.getState();

const nothing = { data: [], removed_ids: [], server_time: new Date().toISOString() };
const unchanged: CatalogApi = {
  ...catalogApi,
  getCatalogSyncPage: async () => ({ ...nothing, current_page: 1, last_page: 1, total: 0 }),
  getDiscountTypesSync: async () => nothing,
};
await measure('20,000 stored products, ready for a search', {
  async work() {
    const next = openRegister(unchanged);
    await next.sync();
    searchProducts(next.lists.getState().products, 'rice');
  },
  async floor() {
    const rows = await db.all<{ payload: string }>('SELECT payload FROM catalog_products');
    for (const { payload } of rows) JSON.parse(payload);
  },
});

const texts = products.map(({ name, sku, barcode }) => `${name}\n${sku}\n${barcode}`.toLowerCase());
// Each search is for a new text, because the latest one is remembered.
let searches = 0;
await measure('search among 20,000 products', {
  work: async () => searchProducts(products, `Product 0423${(searches += 1)}`),
  floor: async () => texts.filter((text) => text.includes('product 0423')),
});

const [sold] = products;
if (!sold) throw new Error('The shop is empty.');
// Node sets memory apart for each list of more than 16,384 entries, which takes it half a millisecond of this.
await measure('one of 20,000 products refreshed', {
  work: () => register.refreshProducts([sold.id]),
  async floor() {
    const { data } = await catalogApi.getCatalogByIds([sold.id]);
    await db.run('UPDATE catalog_products SET payload = ? WHERE id = ?', [JSON.stringify(data[0]), sold.id]);
  },
});
