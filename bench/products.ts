import { newId } from '@/rules/newId';

import { fillShop } from './tools/fillShop';
import { measure } from './tools/measure';

const { api, db } = await fillShop({ sales: 1000, orders: 100 });

const PAGE = 'SELECT * FROM products WHERE deleted_at IS NULL';
await measure('product list, one page of 20', {
  work: () => api.get('/products'),
  async floor() {
    await db.all('SELECT count(*) FROM products WHERE deleted_at IS NULL');
    await db.all(`${PAGE} ORDER BY name COLLATE NOCASE, id LIMIT 20`);
  },
});

await measure('product list with a search', {
  work: () => api.get('/products', { params: { search: 'product 04' } }),
  async floor() {
    const match = "(name LIKE '%product 04%' OR sku LIKE '%product 04%' OR barcode LIKE '%product 04%')";
    await db.all(`SELECT count(*) FROM products WHERE deleted_at IS NULL AND ${match}`);
    await db.all(`${PAGE} AND ${match} ORDER BY name COLLATE NOCASE, id LIMIT 20`);
  },
});

const ROWS = 5000;
let files = 0;

/** A file that names products for the first time. */
function newFile(): string {
  files += 1;
  const rows = Array.from({ length: ROWS }, (_, row) => {
    const name = `File ${files} ${row}`;
    return `"${name}",${name},${4_900_000_000_000 + row},Category ${row % 40},7.50,${10 + (row % 90)}`;
  });
  return ['name,sku,barcode,category,cost_price,selling_price', ...rows].join('\n');
}

async function importFile(text: string): Promise<void> {
  const form = new FormData();
  form.append('file', new Blob([text]), 'products.csv');
  await api.post('/products/import', form);
}

const known = newFile();
await importFile(known);
const ids = await db.all<{ id: string }>("SELECT id FROM products WHERE sku LIKE 'File%'");
await measure('import of 5,000 known products', {
  runs: 5,
  work: () => importFile(known),
  floor: () =>
    db.transaction((tx) =>
      Promise.all(ids.map(({ id }) => tx.run('UPDATE products SET name = name, sku = sku WHERE id = ?', [id]))),
    ),
});

await measure('import of 5,000 new products', {
  runs: 5,
  work: () => importFile(newFile()),
  floor: () =>
    db.transaction((tx) =>
      Promise.all(
        ids.map(async () => {
          const id = newId();
          await tx.run('INSERT INTO products (id, name, created_at, updated_at) VALUES (?1, ?1, ?1, ?1)', [id]);
          await tx.run('INSERT INTO inventory (product_id, updated_at) VALUES (?1, ?1)', [id]);
        }),
      ),
    ),
});
