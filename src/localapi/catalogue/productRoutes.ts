import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { requirePermission, staffCan } from '@/localapi/core/guards';
import { trimmed } from '@/localapi/core/params';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { isMade, requestId } from '@/localapi/core/requestId';
import type { ProductRecord } from '@/rules/records/ProductRecord';

import { mergeProductsTx } from './mergeProducts';
import { findProduct, getProductRows, queryProducts } from './productQueries';
import { canSeeCost, serializeProducts } from './productRecord';
import { blockingReason, createProductTx, softDeleteProductsTx, updateProductTx } from './products';
import { validateProduct } from './validateProduct';

export function registerProducts(router: Router): void {
  router.get('/products', listProducts);
  router.post('/products', createProduct);
  router.get('/products/:id', showProduct);
  router.put('/products/:id', updateProduct);
  router.delete('/products/:id', deleteProduct);
  router.post('/products/bulk-delete', deleteProducts);
  router.post('/products/merge', mergeProducts);
  router.get('/products/:id/variants', listVariants);
}

async function listProducts(context: RouteContext) {
  requirePermission(context, 'products.read');
  const found = await queryProducts(context.db, context.query);
  return { ...found, data: await serializeProducts(context.db, found.data, canSeeCost(context.user)) };
}

async function createProduct(context: RouteContext) {
  requirePermission(context, 'products.create');
  const id = await requestId(context);
  const record = await inTransaction(context.db, async (tx) => {
    if (!(await isMade(tx, 'products', id))) {
      await createProductTx(tx, await validateProduct(tx, context.body, null), id);
    }
    return findRecord(tx, id, context.user);
  });
  // Whoever may only add products doesn't learn what the levels' markups made of the cost.
  const isReader = context.user !== null && staffCan(context.user, 'products.read');
  const levels = record.price_levels_data.filter((level) => isReader || level.is_default);
  return ok({ ...record, price_levels_data: levels }, 201);
}

async function showProduct(context: RouteContext) {
  requirePermission(context, 'products.read');
  return findRecord(context.db, context.params.id, context.user);
}

async function updateProduct(context: RouteContext) {
  requirePermission(context, 'products.update');
  return inTransaction(context.db, async (tx) => {
    const stored = await findProduct(tx, context.params.id);
    await updateProductTx(tx, stored, await validateProduct(tx, context.body, stored));
    return findRecord(tx, stored.id, context.user);
  });
}

async function deleteProduct(context: RouteContext) {
  requirePermission(context, 'products.delete');
  await context.db.transaction(async (tx) => {
    const { id, qty_on_hand } = await findProduct(tx, context.params.id);
    const reason = blockingReason(qty_on_hand);
    if (reason !== null) fail(422, reason);
    await softDeleteProductsTx(tx, [id]);
  });
  return { message: 'Product deleted.', mode: 'soft' };
}

/** Skips products that still have stock, and says why. */
async function deleteProducts(context: RouteContext) {
  requirePermission(context, 'products.delete');
  const ids = readIds(context.body.ids);
  if (ids.length === 0) invalid('ids', 'The ids field is required.');
  const asked = await inTransaction(context.db, async (tx) => {
    const rows = await getProductRows(tx, ids);
    const checked = rows.map(({ id, name, qty_on_hand }) => ({ id, name, reason: blockingReason(qty_on_hand) }));
    const free = checked.flatMap(({ id, reason }) => (reason === null ? [id] : []));
    await softDeleteProductsTx(tx, free);
    return checked;
  });
  const skipped = asked.filter(({ reason }) => reason !== null);
  const count = asked.length - skipped.length;
  const tail = skipped.length > 0 ? `, ${skipped.length} skipped` : '';
  return {
    deleted_count: count,
    soft_deleted: count,
    hard_deleted: 0,
    skipped,
    message: `${products(count)} deleted${tail}.`,
  };
}

async function mergeProducts(context: RouteContext) {
  requirePermission(context, 'products.delete');
  const [targetId = ''] = readIds([context.body.target_id]);
  if (targetId === '') invalid('target_id', 'The target id field is required.');
  const sourceIds = readIds(context.body.source_ids);
  if (sourceIds.length === 0) invalid('source_ids', 'The source ids field is required.');
  if (sourceIds.includes(targetId)) invalid('source_ids', 'The source ids must be different from the target.');
  const target = await inTransaction(context.db, async (tx) => {
    const found = await getProductRows(tx, [targetId, ...sourceIds]);
    if (found.length <= sourceIds.length) fail(422, 'One or more products were not found.');
    await mergeProductsTx(tx, targetId, sourceIds);
    return findRecord(tx, targetId, context.user);
  });
  const merged = sourceIds.length;
  return { merged, data: target, message: `${products(merged)} merged into ${target.name}.` };
}

async function listVariants(context: RouteContext) {
  requirePermission(context, 'products.read');
  await findProduct(context.db, context.params.id);
  return { data: [] };
}

async function findRecord(db: AppDbTx, id: string | undefined, reader: SessionUser | null): Promise<ProductRecord> {
  const [record] = await serializeProducts(db, [await findProduct(db, id)], canSeeCost(reader));
  return record ?? notFound('Product');
}

/** Each id once, in the given order. */
function readIds(value: unknown): string[] {
  const ids: unknown[] = Array.isArray(value) ? value : [];
  return [...new Set(ids.map((id) => trimmed(id) ?? ''))];
}

function products(count: number): string {
  return `${count} product${count === 1 ? '' : 's'}`;
}
