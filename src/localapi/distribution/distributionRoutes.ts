import { inTransaction } from '@/devicedb/inTransaction';
import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, trimmed } from '@/localapi/core/params';
import { lookUp } from '@/localapi/core/readInParts';
import { invalid } from '@/localapi/core/replies';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import { BESIDE_SALES, LEDGER_BESIDE_SALES } from '@/localapi/stock/countSold';
import { businessIso } from '@/rules/businessTime';
import { csvText } from '@/rules/csv';
import type { DistributionRecord } from '@/rules/records/DistributionRecord';

import { traceBatch } from './batchTrace';
import { listDistribution, readDistribution, totalQuantity } from './distribution';
import type { DistributionFilter } from './findDistributed';
import { recallBatchTx } from './recalls';

export function registerDistribution(router: Router): void {
  router.get('/distribution/records', listRecords);
  router.get('/distribution/categories', listCategories);
  router.get('/distribution/by-product/:id', listByProduct);
  router.get('/distribution/by-customer/:id', listByCustomer);
  router.get('/distribution/by-batch/:id', showBatch);
  router.get('/distribution/report', report);
  router.post('/distribution/recall/:batchId', recallBatch);
}

async function listRecords(context: RouteContext) {
  requirePermission(context, 'distribution.view');
  const { db, query } = context;
  return listDistribution(db, query, 25, recordFilters(query));
}

/** Categories whose products were ever sold, each with the number of its records. */
async function listCategories(context: RouteContext) {
  requirePermission(context, 'distribution.view');
  const { db } = context;
  const products = await db.all<{ id: string }>('SELECT id FROM products');
  const [moved, others, categories] = await Promise.all([
    lookUp<{ id: string | null; records: number }>(
      db,
      `SELECT category_id AS id, count(*) AS records FROM products JOIN inventory_transactions ON product_id = products.id
      WHERE products.id IN (SELECT value FROM json_each(?)) GROUP BY category_id`,
      [],
      products.map(({ id }) => id),
      50,
    ),
    db.all<{ id: string | null; records: number }>(
      `SELECT category_id AS id, -count(*) AS records FROM ${LEDGER_BESIDE_SALES} JOIN products ON products.id = product_id
      WHERE inventory_transactions.type NOT IN ('sale', 'sale_return') AND ${BESIDE_SALES} GROUP BY category_id`,
    ),
    db.all<{ id: string; name: string }>('SELECT id, name FROM categories ORDER BY name COLLATE NOCASE'),
  ]);
  // All movements, counted in the index of their products, less the few of other types.
  const counts = new Map<string | null, number>();
  for (const { id, records } of [...moved, ...others]) counts.set(id, (counts.get(id) ?? 0) + records);
  const data = categories.map(({ id, name }) => ({ id, name, record_count: counts.get(id) ?? 0 }));
  return { data: data.filter((category) => category.record_count > 0) };
}

async function listByProduct(context: RouteContext) {
  requirePermission(context, 'distribution.view');
  const { db, params, query } = context;
  return listDistribution(db, query, 50, { productId: params.id, ...dayWindow(query.from, query.to) });
}

async function listByCustomer(context: RouteContext) {
  requirePermission(context, 'distribution.view');
  const { db, params, query } = context;
  return listDistribution(db, query, 20, { customerId: params.id, ...dayWindow(query.from, query.to) });
}

async function showBatch(context: RouteContext) {
  requirePermission(context, 'distribution.view');
  const { db, params, query } = context;
  return traceBatch(db, params.id ?? '', dayWindow(query.from, query.to));
}

async function report(context: RouteContext) {
  requirePermission(context, 'distribution.export');
  const { db, query } = context;
  const productId = trimmed(firstParam(query.product_id));
  const records = await readDistribution(db, { ...recordFilters(query), productId });
  if (firstParam(query.format) === 'csv') return csv(records);
  return { data: records, summary: { total_records: records.length, total_quantity: totalQuantity(records) } };
}

async function recallBatch(context: RouteContext) {
  const { id: recalledBy } = requirePermission(context, 'distribution.recall');
  const { batchId = '' } = context.params;
  const notes = trimmed(context.body.recall_notes) ?? '';
  if (notes.length < 10) invalid('recall_notes', 'Recall notes must be at least 10 characters.');
  const recalledAt = await inTransaction(context.db, (tx) => recallBatchTx(tx, { batchId, notes, recalledBy }));
  return { message: 'Batch recalled.', data: { batch_id: batchId, recall_notes: notes, recalled_at: recalledAt } };
}

function recordFilters(query: Query): DistributionFilter {
  return {
    search: trimmed(firstParam(query.search)),
    channel: firstParam(query.channel),
    categoryId: trimmed(firstParam(query.category_id)),
    batchId: trimmed(firstParam(query.product_batch_id)),
    recalledOnly: firstParam(query.recalled_only) === '1',
    ...dayWindow(query.from, query.to),
  };
}

function csv(records: readonly DistributionRecord[]): string {
  const header = 'Date,Product,Lot,Expiry,Quantity,Unit,Channel,Recipient,Reference,Recalled'.split(',');
  const lines = records.map((record) => [
    businessIso(record.distributed_at),
    record.product_name,
    record.lot_number,
    record.expiry_date,
    record.quantity,
    record.unit,
    record.channel,
    record.recipient_name,
    record.reference_no,
    record.is_recalled ? 'Yes' : 'No',
  ]);
  return csvText([header, ...lines]);
}
