/*
 * Compares three requests of the register, the full catalogue sync, a sync without changes and the
 * price snapshot, with bare queries on the tables as their floor. All of them share one filled
 * shop, and nothing here writes to it.
 */
import { fillShop } from './tools/fillShop';
import { measure } from './tools/measure';

const { api, db } = await fillShop();

interface SyncPage {
  server_time: string;
  last_page: number;
}

async function sync(params: object = {}): Promise<SyncPage> {
  const { data: first } = await api.get<SyncPage>('/pos/products/sync', { params });
  // The first answer tells the number of pages and is page 1 itself, so a catalogue of one page
  // needs no further request.
  for (let page = 2; page <= first.last_page; page += 1) {
    await api.get('/pos/products/sync', { params: { ...params, page } });
  }
  return first;
}

await measure('full catalogue sync, in pages of 100', {
  work: () => sync(),
  async floor() {
    await db.all('SELECT * FROM products');
    await db.all('SELECT * FROM product_batches');
    await db.all('SELECT * FROM product_prices');
  },
});

/**
 * The server's own time from a full sync is the starting point, so the next sync finds nothing
 * newer.
 */
const { server_time: since } = await sync();
await measure('unchanged catalogue sync', {
  work: () => sync({ since }),
  async floor() {
    await db.all('SELECT id FROM products WHERE updated_at >= ?', [since]);
    await db.all('SELECT product_id FROM inventory WHERE updated_at >= ?', [since]);
  },
});

await measure('price snapshot', {
  work: () => api.get('/pos/price-snapshot'),
  async floor() {
    await db.all('SELECT id, selling_price FROM products');
    await db.all('SELECT product_id, price_level_id, price FROM product_prices');
  },
});
