/*
 * Measures the distribution lists of the API, each beside a floor of two queries on the ledger:
 * one that counts the matching rows and one that reads a single page of 25. A table of cases pairs
 * each address with the condition that its floor uses, and one loop runs them all on the same
 * filled shop.
 */
import { fillShop } from './tools/fillShop';
import { measure } from './tools/measure';

const { api, db } = await fillShop();
const from = new Date(Date.now() - 7 * 86_400_000).toISOString();
const [customer = { id: '' }] = await db.all<{ id: string }>('SELECT customer_id AS id FROM orders LIMIT 1');
const [lot = { id: '', productId: '' }] = await db.all<{ id: string; productId: string }>(
  'SELECT id, product_id AS productId FROM product_batches LIMIT 1',
);
/**
 * The numbered parameter stands in two places but is bound once. The plain one for OFFSET, further
 * on in the statement, then becomes number 2, so the values stay in the order customer, offset.
 */
const ofCustomer = `reference_id IN (
  SELECT id FROM pos_transactions WHERE customer_id = ?1 UNION ALL SELECT id FROM orders WHERE customer_id = ?1
)`;

/**
 * Where a case has a value, its condition takes exactly one parameter. Page 1000 skips the 999
 * pages before it, which is 24,975 rows. A search has TRUE as its condition, so its floor counts
 * the whole ledger and not just what is found.
 */
const lists = [
  { name: 'distribution list', url: 'records', where: 'TRUE' },
  { name: 'distribution list, page 1000', url: 'records?page=1000', where: 'TRUE', offset: 999 * 25 },
  { name: 'distribution of a week', url: `records?from=${from}`, where: 'transacted_at >= ?', value: from },
  {
    name: 'distribution of a week, register only',
    url: `records?channel=pos&from=${from}`,
    where: 'transacted_at >= ?',
    value: from,
  },
  { name: 'distribution by recipient’s name', url: 'records?search=Customer 31', where: 'TRUE' },
  {
    name: 'distribution of a product',
    url: `by-product/${lot.productId}`,
    where: 'product_id = ?',
    value: lot.productId,
  },
  { name: 'distribution to a customer', url: `by-customer/${customer.id}`, where: ofCustomer, value: customer.id },
  { name: 'trace of a lot', url: `by-batch/${lot.id}`, where: 'batch_id = ?', value: lot.id },
  { name: 'categories with their records', url: 'categories', where: 'TRUE' },
];
for (const { name, url, where, value, offset = 0 } of lists) {
  const ledger = `FROM inventory_transactions WHERE type IN ('sale', 'sale_return') AND ${where}`;
  // A condition without a parameter must not get a value, or binding would fail.
  const values = value === undefined ? [] : [value];
  await measure(name, {
    runs: 5,
    work: () => api.get(`/distribution/${url}`),
    async floor() {
      // All of it is counted in its smallest index.
      const counted = where === 'TRUE' ? 'FROM inventory_transactions INDEXED BY idx_inv_txn_batch WHERE TRUE' : ledger;
      await db.all(`SELECT count(*) ${counted}`, values);
      await db.all(`SELECT * ${ledger} ORDER BY transacted_at DESC LIMIT 25 OFFSET ?`, [...values, offset]);
    },
  });
}
