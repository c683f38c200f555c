import type { PriceLevel } from '@/client/products/priceLevels';
import { EMPTY_FORM, levelPrice, type ProductDraft } from '@/client/products/products';
import { amountOf } from '@/rules/amountOf';
import { impliedMarkup, priceFromMarkup } from '@/rules/markup';
import { readNumber } from '@/rules/readNumber';

/** Keeps what is probably the same for the next product. */
export function nextProduct(draft: ProductDraft): ProductDraft {
  const { name, sku, barcode, description, costPrice, sellingPrice, priceLeads, mrp, tiers } = EMPTY_FORM;
  return { ...draft, name, sku, barcode, description, costPrice, sellingPrice, priceLeads, mrp, tiers };
}

export function typeCost(draft: ProductDraft, costPrice: string): ProductDraft {
  const changed = { ...draft, costPrice };
  return draft.priceLeads ? followPrice(changed) : followMarkup(changed);
}

export function typeMarkup(draft: ProductDraft, markup: string): ProductDraft {
  const changed = { ...draft, markup, priceLeads: false };
  return amountOf(draft.costPrice) === null ? changed : followMarkup(changed);
}

export function typePrice(draft: ProductDraft, sellingPrice: string): ProductDraft {
  return followPrice({ ...draft, sellingPrice, priceLeads: true });
}

function followMarkup(draft: ProductDraft): ProductDraft {
  const cost = amountOf(draft.costPrice);
  const markup = readNumber(draft.markup, 0);
  const unknown = cost === null || markup === 'unreadable';
  return { ...draft, sellingPrice: unknown ? '' : priceFromMarkup(cost, markup).toFixed(2) };
}

function followPrice(draft: ProductDraft): ProductDraft {
  const markup = impliedMarkup(amountOf(draft.costPrice), amountOf(draft.sellingPrice));
  return markup === null ? draft : { ...draft, markup: String(markup) };
}

export interface LevelRow {
  level: PriceLevel;
  /** As its field shows it. */
  price: string;
  note: string;
  /** It has a price of its own, which no longer follows the cost. */
  typed: boolean;
}

/** The default level comes first. It always has the selling price. */
export function levelRows(draft: ProductDraft, levels: readonly PriceLevel[]): LevelRow[] {
  const first = levels.filter(({ isDefault }) => isDefault);
  const others = levels.filter(({ isDefault }) => !isDefault);
  return [
    ...first.map((level) => ({
      level,
      price: draft.sellingPrice,
      note: 'Base · same as selling price',
      typed: false,
    })),
    ...others.map((level) => {
      const typed = level.id in draft.tiers;
      return { level, price: levelPrice(draft, level), note: typed ? 'Custom price' : noteOf(level), typed };
    }),
  ];
}

function noteOf({ markupPercent }: PriceLevel): string {
  return markupPercent === 0 ? 'Not set' : `+${markupPercent}% on cost · auto`;
}
