import type { AppDbTx } from '@/devicedb/AppDb';
import { staffCan } from '@/localapi/core/guards';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { pesos } from '@/rules/money';
import type { ProductLevelPrice, ProductRecord } from '@/rules/records/ProductRecord';

import { listPriceLevels, type PriceLevel } from './priceLevels';
import type { ProductRow } from './productQueries';
import { loadLevelPrices, type LevelPrices } from './sellPricing';

const TAX_RATE_NAMES = new Map([
  ['vatable', 'VAT 12%'],
  ['zero_rated', 'Zero-rated'],
  ['vat_exempt', 'VAT-exempt'],
]);

export function canSeeCost(user: SessionUser | null): boolean {
  const names = ['products.update', 'inventory.read', 'products.create'] as const;
  return user !== null && names.some((name) => staffCan(user, name));
}

export async function serializeProducts(
  db: AppDbTx,
  rows: readonly ProductRow[],
  showsCost: boolean,
): Promise<ProductRecord[]> {
  const ids = rows.map(({ id }) => id);
  const [levels, prices] = await Promise.all([listPriceLevels(db, { activeOnly: true }), loadLevelPrices(db, ids)]);
  return rows.map((row) => serializeProduct(row, levels, prices.get(row.id), showsCost));
}

function serializeProduct(
  row: ProductRow,
  levels: readonly PriceLevel[],
  prices: LevelPrices | undefined,
  showsCost: boolean,
): ProductRecord {
  const sellingPrice = pesos(row.selling_price);
  return {
    id: row.id,
    name: row.name,
    sku: row.sku,
    barcode: row.barcode,
    type: row.product_type,
    description: row.description,
    category_id: row.category_id,
    category: row.category_id === null ? null : { id: row.category_id, name: row.category_name },
    selling_price: sellingPrice,
    effective_price: sellingPrice,
    cost_price: showsCost ? pesos(row.cost_price) : null,
    mrp: row.mrp === null ? null : pesos(row.mrp),
    base_unit: row.base_unit,
    purchase_pack_unit: row.purchase_pack_unit,
    purchase_pack_size: row.purchase_pack_size ?? 1,
    total_stock: row.qty_on_hand,
    is_trackable: row.is_trackable === 1,
    track_batches: row.track_batches === 1,
    has_variants: false,
    variants: [],
    is_active: row.is_active === 1,
    tax_class: row.tax_class,
    tax_rate: {
      id: row.tax_class,
      name: TAX_RATE_NAMES.get(row.tax_class) ?? row.tax_class,
      rate: row.tax_class === 'vatable' ? 12 : 0,
    },
    image_url: row.image_url,
    drug_detail: null,
    price_levels_data: levels.flatMap((level) => {
      const price = level.isDefault ? row.selling_price : prices?.get(level.id);
      return price === undefined ? [] : [levelPrice(level, price)];
    }),
    created_at: row.created_at,
    updated_at: row.updated_at,
  };
}

function levelPrice({ id, name, code, description, isDefault }: PriceLevel, price: number): ProductLevelPrice {
  return {
    price_level_id: id,
    price_level_name: name,
    price_level_code: code,
    price_level_description: description,
    is_default: isDefault,
    price: pesos(price),
  };
}
