import type { AppDbTx } from '@/devicedb/AppDb';
import { QTY_TOLERANCE } from '@/localapi/stock/movements';
import { VAT_RATE } from '@/rules/money';
import { newId } from '@/rules/newId';

import { saveLevelPricesTx } from './sellPricing';

/** What a save writes of a product, under the names of its columns: prices in centavos, flags as 0 or 1. */
export interface ProductFields {
  name: string;
  sku: string | null;
  barcode: string | null;
  description: string | null;
  category_id: string | null;
  product_type: string;
  tax_class: string;
  selling_price: number;
  cost_price: number;
  mrp: number | null;
  base_unit: string;
  purchase_pack_unit: string | null;
  purchase_pack_size: number | null;
  is_trackable: number;
  track_batches: number;
  is_active: number;
}

export interface StoredProduct extends ProductFields {
  id: string;
}

export interface ProductChanges {
  product: ProductFields;
  /** Centavos by price level; null leaves the stored ones alone. */
  levelPrices: ReadonlyMap<string, number> | null;
}

/** For SELECT: the columns of a `StoredProduct`. */
export const PRODUCT_COLUMNS = `id, name, sku, barcode, description, category_id, product_type, tax_class, selling_price,
  cost_price, mrp, base_unit, purchase_pack_unit, purchase_pack_size, is_trackable, track_batches, is_active`;

/** Gives the new product's id. Its stock starts at 0 and comes by receipts and adjustments. */
export async function createProductTx(tx: AppDbTx, { product, levelPrices }: ProductChanges): Promise<string> {
  const id = newId();
  const now = new Date().toISOString();
  await writeProduct(tx, id, product, now);
  await tx.run('INSERT INTO inventory (product_id, avg_cost, updated_at) VALUES (?, ?, ?)', [
    id,
    product.cost_price,
    now,
  ]);
  if (levelPrices) await saveLevelPricesTx(tx, id, levelPrices);
  return id;
}

export async function updateProductTx(
  tx: AppDbTx,
  stored: StoredProduct,
  { product, levelPrices }: ProductChanges,
): Promise<void> {
  const now = new Date().toISOString();
  await writeProduct(tx, stored.id, product, now);
  if (product.selling_price !== stored.selling_price) {
    await tx.run(
      'INSERT INTO product_price_history (id, product_id, old_price, new_price, changed_at) VALUES (?, ?, ?, ?, ?)',
      [newId(), stored.id, stored.selling_price, product.selling_price, now],
    );
  }
  if (levelPrices) await saveLevelPricesTx(tx, stored.id, levelPrices);
}

/** Why a product with this much on hand may not be deleted, or null. */
export function blockingReason(onHand: number): string | null {
  return onHand > QTY_TOLERANCE ? `Product still has ${onHand} in stock. Adjust or dispose of the stock first.` : null;
}

/** The rows stay, for all that refers to them; their names are free again. */
export async function softDeleteProductsTx(tx: AppDbTx, ids: readonly string[]): Promise<void> {
  await tx.run(
    `UPDATE products SET is_active = 0, deleted_at = ?1, updated_at = ?1
    WHERE id IN (SELECT value FROM json_each(?2))`,
    [new Date().toISOString(), JSON.stringify(ids)],
  );
}

async function writeProduct(tx: AppDbTx, id: string, product: ProductFields, now: string): Promise<void> {
  await tx.run(
    `INSERT INTO products (${PRODUCT_COLUMNS}, vat_rate, created_at, updated_at)
    VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)
    ON CONFLICT (id) DO UPDATE SET
      name = excluded.name, sku = excluded.sku, barcode = excluded.barcode, description = excluded.description,
      category_id = excluded.category_id, product_type = excluded.product_type, tax_class = excluded.tax_class,
      selling_price = excluded.selling_price, cost_price = excluded.cost_price, mrp = excluded.mrp,
      base_unit = excluded.base_unit, purchase_pack_unit = excluded.purchase_pack_unit,
      purchase_pack_size = excluded.purchase_pack_size, is_trackable = excluded.is_trackable,
      track_batches = excluded.track_batches, is_active = excluded.is_active, vat_rate = excluded.vat_rate,
      updated_at = excluded.updated_at`,
    [
      id,
      product.name,
      product.sku,
      product.barcode,
      product.description,
      product.category_id,
      product.product_type,
      product.tax_class,
      product.selling_price,
      product.cost_price,
      product.mrp,
      product.base_unit,
      product.purchase_pack_unit,
      product.purchase_pack_size,
      product.is_trackable,
      product.track_batches,
      product.is_active,
      product.tax_class === 'vatable' ? VAT_RATE : 0,
      now,
      now,
    ],
  );
}
