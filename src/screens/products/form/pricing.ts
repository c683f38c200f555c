import type { PriceLevel } from '@/client/products/priceLevels';
import { hasPack, type ProductModel } from '@/client/products/ProductModel';
import { impliedMarkup, priceFromMarkup } from '@/rules/markup';
import { amountOf, EMPTY_FORM, type ProductDraft } from '@/rules/productDraft';
import { readMoney } from '@/rules/readMoney';

export interface ProductForm {
  draft: ProductDraft;
  /** A percentage on the cost, as typed. */
  markup: string;
  /** The selling price was typed, and the markup follows it; otherwise the price follows the markup. */
  priceLeads: boolean;
}

export const NEW_PRODUCT: ProductForm = { draft: EMPTY_FORM, markup: '25', priceLeads: false };

/** Its price stays as it is when the cost changes. */
export function editedProduct(product: ProductModel): ProductForm {
  const inPacks = hasPack(product);
  const draft: ProductDraft = {
    type: product.type,
    name: product.name,
    sku: product.sku ?? '',
    barcode: product.barcode ?? '',
    description: product.description ?? '',
    categoryId: product.categoryId ?? '',
    baseUnit: product.baseUnit,
    inPacks,
    packUnit: inPacks ? (product.packUnit ?? '') : '',
    packSize: String(product.packSize),
    isTrackable: product.isTrackable,
    trackBatches: product.trackBatches,
    costPrice: String(product.costPrice ?? ''),
    sellingPrice: String(product.sellingPrice),
    mrp: String(product.mrp ?? ''),
    taxClass: product.taxClass ?? 'vatable',
    isActive: product.isActive,
    tiers: Object.fromEntries(product.tiers.map(({ levelId, price }) => [levelId, String(price)])),
  };
  return followPrice({ ...NEW_PRODUCT, draft });
}

/** What is likely to be the same for the next product stays. */
export function nextProduct({ draft, markup }: ProductForm): ProductForm {
  const { name, sku, barcode, description, costPrice, sellingPrice, mrp, tiers } = EMPTY_FORM;
  return {
    draft: { ...draft, name, sku, barcode, description, costPrice, sellingPrice, mrp, tiers },
    markup,
    priceLeads: false,
  };
}

export function typeCost(form: ProductForm, costPrice: string): ProductForm {
  const changed = { ...form, draft: { ...form.draft, costPrice } };
  return form.priceLeads ? followPrice(changed) : followMarkup(changed);
}

export function typeMarkup(form: ProductForm, markup: string): ProductForm {
  const changed = { ...form, markup, priceLeads: false };
  return amountOf(form.draft.costPrice) === null ? changed : followMarkup(changed);
}

export function typePrice(form: ProductForm, sellingPrice: string): ProductForm {
  return followPrice({ ...form, draft: { ...form.draft, sellingPrice } });
}

function followMarkup(form: ProductForm): ProductForm {
  const cost = amountOf(form.draft.costPrice);
  const markup = readMoney(form.markup, 0);
  const unknown = cost === null || markup === 'unreadable';
  const sellingPrice = unknown ? '' : priceFromMarkup(cost, markup).toFixed(2);
  return { ...form, draft: { ...form.draft, sellingPrice } };
}

function followPrice(form: ProductForm): ProductForm {
  const markup = impliedMarkup(amountOf(form.draft.costPrice), amountOf(form.draft.sellingPrice));
  return { ...form, markup: markup === null ? form.markup : String(markup), priceLeads: true };
}

export interface LevelRow {
  level: PriceLevel;
  /** As its field shows it. */
  price: string;
  note: string;
  /** It has a price of its own, which no longer follows the cost. */
  typed: boolean;
}

/** The default level first: it always has the selling price. */
export function levelRows(draft: ProductDraft, levels: readonly PriceLevel[]): LevelRow[] {
  const others = levels.filter(({ isDefault }) => !isDefault);
  return [
    ...levels
      .filter(({ isDefault }) => isDefault)
      .map((level) => ({
        level,
        price: draft.sellingPrice,
        note: 'Base · same as selling price',
        typed: false,
      })),
    ...others.map((level) => levelRow(draft, level)),
  ];
}

function levelRow({ costPrice, tiers }: ProductDraft, level: PriceLevel): LevelRow {
  const own = tiers[level.id];
  if (own !== undefined) return { level, price: own, note: 'Custom price', typed: true };
  const { markupPercent } = level;
  if (markupPercent === 0) return { level, price: '', note: 'Not set', typed: false };
  const cost = amountOf(costPrice) ?? 0;
  const price = cost > 0 ? priceFromMarkup(cost, markupPercent).toFixed(2) : '';
  return { level, price, note: `+${markupPercent}% on cost · auto`, typed: false };
}

/** The draft with the prices that its levels show. */
export function withLevelPrices(draft: ProductDraft, levels: readonly PriceLevel[]): ProductDraft {
  const shown = levelRows(draft, levels).filter(({ level }) => !level.isDefault);
  return {
    ...draft,
    tiers: { ...draft.tiers, ...Object.fromEntries(shown.map(({ level, price }) => [level.id, price])) },
  };
}
