import { requirePermission } from '@/localapi/core/guards';
import { pageParams, paginate, str } from '@/localapi/core/params';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { ProductRecord } from '@/rules/ProductRecord';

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
  const { page, perPage } = pageParams(context.query, 20);
  const { rows, total } = await queryProducts(context.db, context.query, page, perPage);
  return paginate(await serializeProducts(context.db, rows, canSeeCost(context.user)), total, page, perPage);
}

async function createProduct(context: RouteContext) {
  requirePermission(context, 'products.create');
  let id = '';
  await context.db.transaction(async (tx) => {
    id = await createProductTx(tx, await validateProduct(tx, context.body, null));
  });
  return ok(await findRecord(context, id), 201);
}

async function showProduct(context: RouteContext) {
  requirePermission(context, 'products.read');
  return findRecord(context, context.params.id);
}

async function updateProduct(context: RouteContext) {
  requirePermission(context, 'products.update');
  await context.db.transaction(async (tx) => {
    const stored = await findProduct(tx, context.params.id);
    await updateProductTx(tx, stored, await validateProduct(tx, context.body, stored));
  });
  return findRecord(context, context.params.id);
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

/** Passes over products that still have stock, and tells why. */
async function deleteProducts(context: RouteContext) {
  requirePermission(context, 'products.delete');
  const ids = readIds(context.body.ids);
  if (ids.length === 0) invalid('ids', 'The ids field is required.');
  const deleted: string[] = [];
  const skipped: { id: string; name: string; reason: string }[] = [];
  await context.db.transaction(async (tx) => {
    for (const { id, name, qty_on_hand } of await getProductRows(tx, ids)) {
      const reason = blockingReason(qty_on_hand);
      if (reason === null) deleted.push(id);
      else skipped.push({ id, name, reason });
    }
    await softDeleteProductsTx(tx, deleted);
  });
  const tail = skipped.length > 0 ? `, ${skipped.length} skipped` : '';
  return {
    deleted_count: deleted.length,
    soft_deleted: deleted.length,
    hard_deleted: 0,
    skipped,
    message: `${products(deleted.length)} deleted${tail}.`,
  };
}

async function mergeProducts(context: RouteContext) {
  requirePermission(context, 'products.delete');
  const [targetId = ''] = readIds([context.body.target_id]);
  if (targetId === '') invalid('target_id', 'The target id field is required.');
  const sourceIds = readIds(context.body.source_ids);
  if (sourceIds.length === 0) invalid('source_ids', 'The source ids field is required.');
  if (sourceIds.includes(targetId)) invalid('source_ids', 'The source ids must be different from the target.');
  await context.db.transaction(async (tx) => {
    const found = await getProductRows(tx, [targetId, ...sourceIds]);
    if (found.length <= sourceIds.length) fail(422, 'One or more products were not found.');
    await mergeProductsTx(tx, targetId, sourceIds);
  });
  const target = await findRecord(context, targetId);
  const merged = sourceIds.length;
  return { merged, data: target, message: `${products(merged)} merged into ${target.name}.` };
}

async function listVariants(context: RouteContext) {
  requirePermission(context, 'products.read');
  await findProduct(context.db, context.params.id);
  return { data: [] };
}

async function findRecord(context: RouteContext, id: string | undefined): Promise<ProductRecord> {
  const [record] = await serializeProducts(context.db, [await findProduct(context.db, id)], canSeeCost(context.user));
  return record ?? notFound('Product');
}

/** Each named once, in the order given. */
function readIds(value: unknown): string[] {
  const ids: unknown[] = Array.isArray(value) ? value : [];
  return [...new Set(ids.map((id) => str(id) ?? ''))];
}

function products(count: number): string {
  return `${count} product${count === 1 ? '' : 's'}`;
}
