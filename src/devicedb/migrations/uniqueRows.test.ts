import { afterAll, beforeAll, expect, test } from 'vitest';

import { openShop, type Shop } from '@/testing/shop';

let shop: Shop;

beforeAll(async () => {
  shop = await openShop();
  await shop.db.exec(`
    INSERT INTO products (id, name, created_at, updated_at) VALUES ('rice', 'Rice', '2026', '2026'), ('oil', 'Oil', '2026', '2026');
    INSERT INTO product_batches (id, product_id, lot_no, expiry_date, received_at) VALUES
      ('dated', 'rice', 'Lot-a', '2026-09-01', '2026'),
      ('undated', 'rice', 'Lot-b', NULL, '2026');
    INSERT INTO distribution_recalls (id, batch_id, recall_notes, recalled_at) VALUES ('r1', 'dated', 'Mould', '2026');
    INSERT INTO pos_transactions (id, transaction_no, idempotency_key, transacted_at, created_at) VALUES
      ('s1', 'SI-1', 'key', '2026', '2026'),
      ('s2', 'SI-2', NULL, '2026', '2026');
  `);
});
afterAll(() => shop.close());

const lot = `INSERT INTO product_batches (id, received_at, product_id, lot_no, expiry_date) VALUES (hex(randomblob(8)), '2026', `;
const sale = `INSERT INTO pos_transactions (id, transaction_no, transacted_at, created_at, idempotency_key) VALUES (hex(randomblob(8)), 'SI-3', '2026', '2026', `;

test.each([
  ['the same lot in other letters', `${lot} 'rice', 'LOT-A', '2026-09-01')`],
  ['the same lot without an expiry date', `${lot} 'rice', 'lot-b', NULL)`],
  ['a sale sent twice', `${sale} 'key')`],
  [
    'a second recall of a lot',
    `INSERT INTO distribution_recalls (id, batch_id, recall_notes, recalled_at) VALUES ('new', 'dated', 'Again', '2026')`,
  ],
])('refuses %s', async (_, sql) => {
  await expect(shop.db.run(sql)).rejects.toThrow('UNIQUE');
});

test.each([
  ['a lot number with another expiry date', `${lot} 'rice', 'Lot-a', '2026-10-01')`],
  ['a dated lot beside an undated one', `${lot} 'rice', 'Lot-b', '2026-10-01')`],
  ['a lot number of another product', `${lot} 'oil', 'Lot-a', '2026-09-01')`],
  ['any number of sales without a key', `${sale} NULL)`],
])('accepts %s', async (_, sql) => {
  await shop.db.run(sql);
});
