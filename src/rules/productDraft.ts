import { isStockedType } from './productTypes';
import { readMoney } from './readMoney';

/** A product as its form holds it: amounts and sizes as they were typed. */
export interface ProductDraft {
  type: string;
  name: string;
  sku: string;
  barcode: string;
  description: string;
  /** Empty for none, like every text here. */
  categoryId: string;
  baseUnit: string;
  inPacks: boolean;
  packUnit: string;
  packSize: string;
  isTrackable: boolean;
  trackBatches: boolean;
  costPrice: string;
  sellingPrice: string;
  /** The maximum retail price. */
  mrp: string;
  taxClass: string;
  isActive: boolean;
  /** Prices by price level. */
  tiers: Readonly<Record<string, string>>;
}

export const EMPTY_FORM: Readonly<ProductDraft> = {
  type: 'physical',
  name: '',
  sku: '',
  barcode: '',
  description: '',
  categoryId: '',
  baseUnit: 'pc',
  inPacks: false,
  packUnit: '',
  packSize: '1',
  isTrackable: true,
  trackBatches: false,
  costPrice: '',
  sellingPrice: '',
  mrp: '',
  taxClass: 'vatable',
  isActive: true,
  tiers: {},
};

/** What a save sends. */
export interface ProductPayload {
  type: string;
  name: string;
  sku: string | null;
  barcode: string | null;
  description: string | null;
  category_id: string | null;
  base_unit: string;
  purchase_pack_unit: string | null;
  purchase_pack_size: number;
  is_trackable: boolean;
  track_batches: boolean;
  cost_price: number;
  selling_price: number;
  mrp: number | null;
  tax_class: string;
  is_active: boolean;
  /** Left out, the stored ones stay. */
  price_levels?: { price_level_id: string; price: number }[];
}

export function buildProductPayload(draft: Readonly<ProductDraft>, defaultLevelId?: string): ProductPayload {
  const isTrackable = isStockedType(draft.type) && draft.isTrackable;
  const packSize = amountOf(draft.packSize) ?? 0;
  const hasPack = draft.inPacks && draft.packUnit.trim() !== '' && packSize > 1;
  const sellingPrice = amountOf(draft.sellingPrice) ?? 0;
  // The default level's price is the selling price, whatever was typed for it.
  const tiers = { ...draft.tiers, ...(defaultLevelId !== undefined && { [defaultLevelId]: String(sellingPrice) }) };
  const levels = Object.entries(tiers).flatMap(([id, text]) => {
    const price = amountOf(text);
    return price === null ? [] : [{ price_level_id: id, price }];
  });
  return {
    type: draft.type,
    name: draft.name.trim(),
    sku: draft.sku.trim() || null,
    barcode: draft.barcode.trim() || null,
    description: draft.description.trim() || null,
    category_id: draft.categoryId || null,
    base_unit: draft.baseUnit.trim(),
    purchase_pack_unit: hasPack ? draft.packUnit.trim() : null,
    purchase_pack_size: hasPack ? packSize : 1,
    is_trackable: isTrackable,
    track_batches: isTrackable && draft.trackBatches,
    cost_price: amountOf(draft.costPrice) ?? 0,
    selling_price: sellingPrice,
    mrp: amountOf(draft.mrp),
    tax_class: draft.taxClass,
    is_active: draft.isActive,
    ...(levels.length > 0 && { price_levels: levels }),
  };
}

/** Typed pesos, or null for none. A form doesn't save an amount that can't be read. */
export function amountOf(text: string): number | null {
  const amount = readMoney(text, null);
  return amount === 'unreadable' ? null : amount;
}
