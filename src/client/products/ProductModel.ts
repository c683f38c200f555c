import { barcodeKey } from '@/rules/barcode';
import { fmt } from '@/rules/fmt';
import { isObject, type JsonObject } from '@/rules/jsonObject';
import { num, numOrNull, record, rows, str, text } from '@/rules/wire';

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
  sellingPrice: number;
  effectivePrice: number;
  /** Null for who may not see costs. */
  costPrice: number | null;
  /** The maximum retail price. */
  mrp: number | null;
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
  variants: { id: string; name: string; sku: string | null; sellingPrice: number }[];
  tiers: ProductTier[];
}

/** A product's price on one price level. */
export interface ProductTier {
  levelId: string;
  name: string;
  code: string | null;
  note: string | null;
  isDefault: boolean;
  price: number;
}

export interface DrugInfo {
  /** Those that are known, with their labels. */
  fields: { l: string; v: string }[];
  /** Sold on prescription only. */
  rx: boolean;
  controlled: boolean;
  controlledClass: string | null;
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

export function mapProduct(wire: unknown): ProductModel {
  const product = record(wire);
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
    categoryName: str(record(product.category).name),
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
    taxRateName: str(record(product.tax_rate).name),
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

function mapDrug(drug: JsonObject): DrugInfo {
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

export type StockTone = 'ok' | 'low' | 'out' | 'none';

const LOW_STOCK = 10;

export function stockTone({ isTrackable, totalStock }: Pick<ProductModel, 'isTrackable' | 'totalStock'>): {
  tone: StockTone;
  label: string;
} {
  if (!isTrackable) return { tone: 'none', label: 'Not tracked' };
  if (totalStock <= 0) return { tone: 'out', label: 'Out of stock' };
  if (totalStock < LOW_STOCK) return { tone: 'low', label: `${fmt.qty(totalStock)} low` };
  return { tone: 'ok', label: `${fmt.qty(totalStock)} in stock` };
}

/** The product with this typed or scanned code: a barcode comes before any SKU. */
export function exactCodeMatch(products: readonly ProductModel[], code: string): ProductModel | null {
  const wanted = codeKey(code);
  if (wanted === '') return null;
  const byBarcode = products.find(({ barcode }) => codeKey(barcode) === wanted);
  return byBarcode ?? products.find(({ sku }) => codeKey(sku) === wanted) ?? null;
}

function codeKey(code: string | null): string {
  return barcodeKey(code ?? '').toLowerCase();
}
