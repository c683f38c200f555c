import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { assertSafe } from '@/localapi/core/assertSafe';
import { requirePermission } from '@/localapi/core/guards';
import { numberFrom } from '@/localapi/core/numberFrom';
import { bool, trimmed } from '@/localapi/core/params';
import { readSortOrder } from '@/localapi/core/readSortOrder';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { requestId } from '@/localapi/core/requestId';
import type { JsonObject } from '@/rules/jsonObject';
import type { PriceLevelRecord } from '@/rules/records/CatalogueRecords';

import { createPriceLevelTx, listPriceLevels, updatePriceLevelTx, type PriceLevel } from './priceLevels';

export function registerPriceLevels(router: Router): void {
  router.get('/price-levels', listActiveLevels);
  router.post('/price-levels', createLevel);
  router.put('/price-levels/:id', updateLevel);
  router.delete('/price-levels/:id', deleteLevel);
}

async function listActiveLevels(context: RouteContext) {
  requirePermission(context, 'pricing.read');
  const levels = await listPriceLevels(context.db, { activeOnly: true });
  return { data: levels.map(levelRecord) };
}

async function createLevel(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const id = await requestId(context);
  const data = await inTransaction(context.db, async (tx) => {
    const levels = await listPriceLevels(tx);
    const earlier = levels.find((level) => level.id === id);
    if (earlier) return levelRecord(earlier);
    const orders = levels.map((level) => level.sortOrder);
    const body = { name: null, ...context.body };
    const level = readLevel(body, {
      id,
      name: '',
      code: null,
      description: null,
      markupPercent: null,
      sortOrder: Math.max(-1, ...orders) + 1,
      isDefault: false,
      isActive: true,
    });
    await createPriceLevelTx(tx, level);
    await touchProducts(tx);
    return levelRecord(level);
  });
  return ok({ data }, 201);
}

async function updateLevel(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const data = await inTransaction(context.db, async (tx) => {
    const level = readLevel(context.body, await findLevel(tx, context.params.id));
    await updatePriceLevelTx(tx, level);
    await touchProducts(tx);
    return levelRecord(level);
  });
  return { data };
}

async function deleteLevel(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  await context.db.transaction(async (tx) => {
    const { id, isDefault } = await findLevel(tx, context.params.id);
    if (isDefault) fail(422, 'Pick another default level before deleting this one.');
    const customers = await tx.all('SELECT 1 FROM customers WHERE price_level_id = ?', [id]);
    if (customers.length > 0) {
      const count = `${customers.length} customer${customers.length === 1 ? '' : 's'}`;
      fail(422, `${count} use this price level. Move them to another level first.`);
    }
    await tx.run('DELETE FROM product_prices WHERE price_level_id = ?', [id]);
    await tx.run('DELETE FROM price_levels WHERE id = ?', [id]);
    await touchProducts(tx);
  });
  return { message: 'Price level deleted.' };
}

/**
 * The stored level with the changes from the request. It only stops being the default when another level becomes it,
 * which also switches that one on.
 */
function readLevel(body: JsonObject, stored: PriceLevel): PriceLevel {
  const isDefault = stored.isDefault || bool(body.is_default);
  return {
    id: stored.id,
    name: 'name' in body ? (trimmed(body.name) ?? invalid('name', 'The name field is required.')) : stored.name,
    code: 'code' in body ? trimmed(body.code) : stored.code,
    description: 'description' in body ? trimmed(body.description) : stored.description,
    markupPercent: 'markup_percent' in body ? readMarkup(body.markup_percent) : stored.markupPercent,
    sortOrder: 'sort_order' in body ? readSortOrder(body.sort_order) : stored.sortOrder,
    isDefault,
    isActive: 'is_active' in body ? bool(body.is_active) : stored.isActive || isDefault,
  };
}

function readMarkup(value: unknown): number | null {
  if (value === null || value === '') return null;
  const markup = numberFrom(value) ?? invalid('markup_percent', 'The markup percent field must be a number.');
  assertSafe('markup_percent', markup);
  return markup;
}

/** The price tiers of all products have changed, so the register has to fetch all of them again. */
async function touchProducts(tx: AppDbTx): Promise<void> {
  await tx.run('UPDATE products SET updated_at = ?', [new Date().toISOString()]);
}

async function findLevel(db: AppDbTx, id: string | undefined): Promise<PriceLevel> {
  return (await listPriceLevels(db)).find((level) => level.id === id) ?? notFound('Price level');
}

function levelRecord(level: PriceLevel): PriceLevelRecord {
  return {
    id: level.id,
    name: level.name,
    code: level.code,
    description: level.description,
    markup_percent: level.markupPercent,
    sort_order: level.sortOrder,
    is_default: level.isDefault,
    is_active: level.isActive,
  };
}
