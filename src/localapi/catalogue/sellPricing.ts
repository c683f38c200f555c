import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import { UserError } from '@/localapi/core/UserError';
import { groupByProduct } from '@/localapi/stock/groupByProduct';
import type { SellUnit } from '@/rules/sellUnit';

import { listPriceLevels, type PriceLevel } from './priceLevels';

/** Centavos per base unit by price level. */
export type LevelPrices = ReadonlyMap<string, number>;

/** The prices that a cart is calculated from. A product without packs or level prices has no entry in the maps. */
export interface SellPricing {
  defaultLevelId: string | null;
  levels: PriceLevel[];
  /** The smallest pack first. */
  uomsByProduct: ReadonlyMap<string, SellUnit[]>;
  levelPricesByProduct: ReadonlyMap<string, LevelPrices>;
}

/** For the products of a cart, or for the whole catalogue if none are named. */
export async function loadSellPricing(db: AppDbTx, productIds?: readonly string[]): Promise<SellPricing> {
  const [levels, uomsByProduct, levelPricesByProduct] = await Promise.all([
    listPriceLevels(db, { activeOnly: true }),
    loadUoms(db, productIds),
    loadLevelPrices(db, productIds),
  ]);
  const defaultLevelId = levels.find((level) => level.isDefault)?.id ?? null;
  return { defaultLevelId, levels, uomsByProduct, levelPricesByProduct };
}

/** A price stored for the default level is ignored: the selling price always applies there. */
export async function loadLevelPrices(
  db: AppDbTx,
  productIds?: readonly string[],
): Promise<Map<string, Map<string, number>>> {
  const rows = await db.all<{ product_id: string; price_level_id: string; price: number }>(
    `SELECT product_id, price_level_id, price FROM product_prices
    WHERE ${isOneOf(productIds)} AND price_level_id NOT IN (SELECT id FROM price_levels WHERE is_default = 1)`,
    productIds && [JSON.stringify(productIds)],
  );
  const byProduct = new Map<string, Map<string, number>>();
  for (const { product_id: productId, price_level_id: levelId, price } of rows) {
    const prices = byProduct.get(productId) ?? new Map<string, number>();
    byProduct.set(productId, prices.set(levelId, price));
  }
  return byProduct;
}

/**
 * Replaces the product's prices at the active levels. Inactive levels keep theirs, and so does the default level, where
 * the selling price applies: they count again once that changes.
 */
export async function saveLevelPricesTx(
  tx: AppDbTx,
  productId: string,
  prices: ReadonlyMap<string, number | null>,
): Promise<void> {
  await tx.run(
    `DELETE FROM product_prices
    WHERE product_id = ? AND price_level_id IN (
      SELECT id FROM price_levels
      WHERE (is_active = 1 AND is_default = 0) OR id IN (SELECT value FROM json_each(?))
    )`,
    [productId, JSON.stringify([...prices.keys()])],
  );
  for (const [levelId, price] of prices) {
    if (price === null) continue;
    if (price <= 0) throw new UserError('Level prices must be above zero.');
    await insertRow(tx, 'product_prices', { product_id: productId, price_level_id: levelId, price });
  }
}

/** The packs that products are sold in, the smallest first. */
export async function loadUoms(db: AppDbTx, productIds?: readonly string[]): Promise<Map<string, SellUnit[]>> {
  const rows = await db.all<{
    id: string;
    product_id: string;
    name: string;
    pack_size: number;
    price: number | null;
  }>(
    `SELECT id, product_id, name, pack_size, price FROM product_uoms
    WHERE is_active = 1 AND ${isOneOf(productIds)}
    ORDER BY pack_size`,
    productIds && [JSON.stringify(productIds)],
  );
  return groupByProduct(rows, (row) => ({
    uomId: row.id,
    name: row.name,
    packSize: row.pack_size,
    explicitPrice: row.price,
  }));
}

function isOneOf(productIds: readonly string[] | undefined): string {
  return productIds ? 'product_id IN (SELECT value FROM json_each(?))' : 'TRUE';
}
