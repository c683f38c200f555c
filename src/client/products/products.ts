import { allPages } from '@/client/http/allPages';
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { saverOf, type Edited } from '@/client/http/putChanges';
import { recordOf } from '@/client/http/recordOf';
import { amountOf } from '@/rules/amountOf';
import { isObject } from '@/rules/jsonObject';
import { impliedMarkup, priceFromMarkup } from '@/rules/markup';
import type { Pesos } from '@/rules/money';
import { isStockedType } from '@/rules/productTypes';
import type { DrugDetail, ProductRecord } from '@/rules/records/ProductRecord';
import {
  listOf,
  nameOf,
  num,
  numOrNull,
  pageOf,
  record,
  rows,
  str,
  text,
  type Page,
  type Untrusted,
} from '@/rules/wire';

import type { PriceLevel } from './priceLevels';

/** A product as the screens hold it. Prices are in pesos, quantities in the base unit. */
export interface ProductModel {
  id: string;
  name: string;
  sku: string | null;
  barcode: string | null;
  type: string;
  description: string | null;
  categoryId: string | null;
  categoryName: string | null;
  sellingPrice: Pesos;
  effectivePrice: Pesos;
  /** Null for who may not see costs. */
  costPrice: Pesos | null;
  /** The maximum retail price. */
  mrp: Pesos | null;
  baseUnit: string;
  packUnit: string | null;
  packSize: number;
  totalStock: number;
  isTrackable: boolean;
  trackBatches: boolean;
  hasVariants: boolean;
  isActive: boolean;
  taxClass: string | null;
  taxRateName: string | null;
  drug: DrugInfo | null;
  variants: { id: string; name: string; sku: string | null; sellingPrice: Pesos }[];
  tiers: ProductTier[];
}

/** A product's price on one price level. */
export interface ProductTier {
  levelId: string;
  name: string;
  code: string | null;
  note: string | null;
  isDefault: boolean;
  price: Pesos;
}

export interface DrugInfo {
  /** Those that are known, with their labels. */
  fields: { l: string; v: string }[];
  /** Sold on prescription only. */
  rx: boolean;
  controlled: boolean;
  controlledClass: string | null;
}

/** A product as its form holds it: amounts and sizes as they were typed. */
export interface ProductDraft {
  /** Undefined for a new product. */
  id?: string;
  type: string;
  name: string;
  sku: string;
  barcode: string;
  description: string;
  /** Empty for none, like every text here. */
  categoryId: string;
  /** The stored category, for who may not list them. */
  ownCategory: { id: string; name: string } | null;
  baseUnit: string;
  inPacks: boolean;
  packUnit: string;
  packSize: string;
  isTrackable: boolean;
  trackBatches: boolean;
  costPrice: string;
  sellingPrice: string;
  /** A percentage on the cost. */
  markup: string;
  /** The selling price was typed, and the markup follows it; otherwise the price follows the markup. */
  priceLeads: boolean;
  /** The maximum retail price. */
  mrp: string;
  taxClass: string;
  isActive: boolean;
  /** Typed prices by price level. */
  tiers: Readonly<Record<string, string>>;
}

export const EMPTY_FORM: ProductDraft = {
  type: 'physical',
  name: '',
  sku: '',
  barcode: '',
  description: '',
  categoryId: '',
  ownCategory: null,
  baseUnit: 'pc',
  inPacks: false,
  packUnit: '',
  packSize: '1',
  isTrackable: true,
  trackBatches: false,
  costPrice: '',
  sellingPrice: '',
  markup: '25',
  priceLeads: false,
  mrp: '',
  taxClass: 'vatable',
  isActive: true,
  tiers: {},
};

interface ProductQuery {
  page?: number;
  perPage?: number;
  search?: string;
  categoryId?: string;
}

export async function fetchProducts(query: ProductQuery = {}): Promise<Page<ProductModel>> {
  const { page = 1, perPage = 20, search, categoryId } = query;
  const params = { page, per_page: perPage, search: search || undefined, category_id: categoryId || undefined };
  const { data } = await api.get<unknown>(EP.PRODUCTS.LIST, { params });
  return pageOf(data, mapProduct);
}

/** As many as the backend returns at once. */
const MOST_PER_PAGE = 500;

export async function fetchAllProducts(search: string, categoryId: string): Promise<ProductModel[]> {
  return allPages((page) => fetchProducts({ page, perPage: MOST_PER_PAGE, search, categoryId }));
}

export async function fetchProduct(id: string): Promise<ProductModel> {
  const { data } = await api.get<unknown>(EP.PRODUCTS.ONE(id));
  const product = recordOf<ProductRecord>(data);
  // A made-up id could match the name of another route below the same path.
  if (!text(product.id)) throw new Error('Product not found.');
  return mapProduct(product);
}

/** Whether a product other than this one has the name. */
export async function productNameExists(name: string, exceptId?: string): Promise<boolean> {
  const params = { name_exact: name, per_page: 5, picker: true };
  const { data } = await api.get<unknown>(EP.PRODUCTS.LIST, { params });
  return listOf<ProductRecord>(data).some(({ id }) => text(id) !== exceptId);
}

export async function saveProduct(
  draft: Edited<ProductDraft>,
  levels: readonly PriceLevel[],
  key: string,
): Promise<ProductModel> {
  const hasNewPrices = levels.some((level) => !(level.id in draft.tiers) && levelPrice(draft, level) !== '');
  const body = (product: ProductDraft) => productBody(product, levels);
  const save = saverOf(EP.PRODUCTS.LIST, EP.PRODUCTS.ONE, body, {
    read: async ({ id = '' }) => formFromProduct(await fetchProduct(id)),
    // Whether stock is counted is decided anew with the type. A level without a price gets the one that shows.
    resets: ['is_trackable', ...(hasNewPrices ? ['price_levels'] : [])],
    choices: [['purchase_pack_unit', 'purchase_pack_size']],
  });
  // What was typed for a level that has been deleted since would be refused. Levels that are new here keep their prices.
  const isGone = (id: string) => levels.length > 0 && !levels.some((level) => level.id === id);
  const tiers = Object.entries(draft.tiers).filter(([id, price]) => !isGone(id) || price === draft.opened?.tiers[id]);
  return mapProduct(recordOf(await save({ ...draft, tiers: Object.fromEntries(tiers) }, key)));
}

/** A "soft" deletion keeps the product out of sight, for its history. */
export async function deleteProduct(id: string): Promise<'soft' | 'hard'> {
  const { data } = await api.delete<unknown>(EP.PRODUCTS.ONE(id));
  return record<{ mode: string }>(data).mode === 'soft' ? 'soft' : 'hard';
}

export function mapProduct(wire: unknown): ProductModel {
  const product = record<ProductRecord>(wire);
  const sellingPrice = num(product.selling_price);
  const variants = rows(product.variants);
  return {
    id: text(product.id),
    name: text(product.name),
    sku: str(product.sku),
    barcode: str(product.barcode),
    type: text(product.type) || 'physical',
    description: str(product.description),
    categoryId: text(product.category_id) || null,
    categoryName: nameOf(product.category),
    sellingPrice,
    effectivePrice: numOrNull(product.effective_price) ?? sellingPrice,
    costPrice: numOrNull(product.cost_price),
    mrp: product.mrp === '' ? null : numOrNull(product.mrp),
    baseUnit: str(product.base_unit) ?? 'pc',
    packUnit: str(product.purchase_pack_unit),
    packSize: num(product.purchase_pack_size) || 1,
    totalStock: num(product.total_stock),
    isTrackable: Boolean(product.is_trackable),
    trackBatches: Boolean(product.track_batches),
    hasVariants: Boolean(product.has_variants) || variants.length > 0,
    isActive: product.is_active !== false,
    taxClass: str(product.tax_class),
    taxRateName: nameOf(product.tax_rate),
    drug: isObject(product.drug_detail) ? mapDrug(product.drug_detail) : null,
    variants: variants.map(({ id, name, sku, selling_price }) => ({
      id: text(id),
      name: text(name),
      sku: str(sku),
      sellingPrice: num(selling_price),
    })),
    tiers: rows(product.price_levels_data)
      .filter(({ variant_id = null }) => variant_id === null)
      .map((tier) => ({
        levelId: text(tier.price_level_id),
        name: text(tier.price_level_name),
        code: str(tier.price_level_code),
        note: str(tier.price_level_description),
        isDefault: Boolean(tier.is_default),
        price: num(tier.price),
      })),
  };
}

const DRUG_FIELDS = [
  ['generic_name', 'Generic name'],
  ['brand_name', 'Brand name'],
  ['dosage_form', 'Dosage form'],
  ['strength', 'Strength'],
  ['route_of_administration', 'Route'],
  ['therapeutic_class', 'Therapeutic class'],
  ['manufacturer', 'Manufacturer'],
] as const;

function mapDrug(drug: Untrusted<DrugDetail>): DrugInfo {
  return {
    fields: DRUG_FIELDS.map(([field, l]) => ({ l, v: text(drug[field]) })).filter(({ v }) => v !== ''),
    rx: Boolean(drug.requires_prescription),
    controlled: Boolean(drug.controlled_substance),
    controlledClass: str(drug.controlled_class),
  };
}

/** A pack of one is no pack. */
export function hasPack({ packUnit, packSize }: Pick<ProductModel, 'packUnit' | 'packSize'>): boolean {
  return packUnit !== null && packSize > 1;
}

/** Its price stays as it is when the cost changes. */
export function formFromProduct(product: ProductModel): ProductDraft {
  const { id, type, name, baseUnit, packSize, isTrackable, trackBatches, isActive, costPrice, sellingPrice } = product;
  const { categoryId, categoryName } = product;
  const inPacks = hasPack(product);
  return {
    id,
    type,
    name,
    sku: product.sku ?? '',
    barcode: product.barcode ?? '',
    description: product.description ?? '',
    categoryId: categoryId ?? '',
    ownCategory: categoryId === null || categoryName === null ? null : { id: categoryId, name: categoryName },
    baseUnit,
    inPacks,
    packUnit: inPacks ? (product.packUnit ?? '') : '',
    packSize: String(packSize),
    isTrackable,
    trackBatches,
    costPrice: String(costPrice ?? ''),
    sellingPrice: String(sellingPrice),
    markup: String(impliedMarkup(costPrice, sellingPrice) ?? EMPTY_FORM.markup),
    priceLeads: true,
    mrp: String(product.mrp ?? ''),
    taxClass: product.taxClass ?? 'vatable',
    isActive,
    tiers: Object.fromEntries(product.tiers.map(({ levelId, price }) => [levelId, String(price)])),
  };
}

/** What a price level other than the default one asks: what was typed for it, or its markup on the cost. */
export function levelPrice({ costPrice, tiers }: ProductDraft, { id, markupPercent }: PriceLevel): string {
  const cost = amountOf(costPrice) ?? 0;
  return tiers[id] ?? (cost > 0 && markupPercent !== 0 ? priceFromMarkup(cost, markupPercent).toFixed(2) : '');
}

/** Each price level gets the price that the form shows for it. */
export function productBody(draft: ProductDraft, levels: readonly PriceLevel[]) {
  // A new product would get the price of the level's markup where none is named.
  const isEmptied = ({ id }: PriceLevel) => draft.id === undefined && draft.tiers[id]?.trim() === '';
  const shown = Object.fromEntries(
    levels.map((level) => [level.id, isEmptied(level) ? '0' : levelPrice(draft, level)]),
  );
  return buildProductPayload({ ...draft, tiers: { ...draft.tiers, ...shown } }, getDefaultLevelId(levels));
}

function getDefaultLevelId(levels: readonly PriceLevel[]): string | undefined {
  return levels.find(({ isDefault }) => isDefault)?.id;
}

/** An emptied field is cleared. Without prices for its levels, the stored ones stay. */
export function buildProductPayload(draft: ProductDraft, defaultLevelId?: string) {
  const isTrackable = isStockedType(draft.type) && draft.isTrackable;
  const packSize = amountOf(draft.packSize) ?? 0;
  const inPacks = draft.inPacks && draft.packUnit.trim() !== '' && packSize > 1;
  const sellingPrice = amountOf(draft.sellingPrice) ?? 0;
  // The default level's price is the selling price, whatever was typed for it.
  const tiers = { ...draft.tiers, ...(defaultLevelId !== undefined && { [defaultLevelId]: String(sellingPrice) }) };
  const levels = Object.entries(tiers).flatMap(([id, typed]) => {
    const price = amountOf(typed);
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
    purchase_pack_unit: inPacks ? draft.packUnit.trim() : null,
    purchase_pack_size: inPacks ? packSize : 1,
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
