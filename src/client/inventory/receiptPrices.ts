import type { PriceLevel } from '@/client/products/priceLevels';
import type { PriceUpdate } from '@/rules/records/GoodsReceiptRecord';
import { impliedMarkup, priceFromMarkup } from '@/rules/markup';
import { isWholeCentavos, type Pesos } from '@/rules/money';
import { readNumber } from '@/rules/readNumber';

import { baseUnitCost, type NewPrices, type ReceiptLine } from './ReceiptLine';

/** The selling price among the new prices of a line, where no price level carries it. */
export const BASE_PRICE_KEY = '__base';

/** One price that a delivery can change. */
export interface ReceiptPriceRow {
  key: string;
  levelId: string | null;
  code: string;
  name: string;
  /** The product's selling price. It comes first. */
  isBase: boolean;
  cur: Pesos | null;
  /** The new price as typed, else the current one. */
  val: string;
}

/** Null for a blank, and for what is no amount. */
export function typedPrice(text: string): Pesos | null {
  const price = readNumber(text, null);
  return price === 'unreadable' ? null : price;
}

/** The selling price first, then the prices of the other levels. */
export function priceRows(line: ReceiptLine, levels: readonly PriceLevel[]): ReceiptPriceRow[] {
  const base = levels.find(({ isDefault }) => isDefault);
  const others = levels.filter(({ isDefault }) => !isDefault);
  return [sellingPriceRow(line, base), ...others.map((level) => levelPriceRow(line, level))];
}

function sellingPriceRow({ cur, price }: ReceiptLine, level?: PriceLevel): ReceiptPriceRow {
  const names = level ? namesOf(level) : { levelId: null, code: 'SELL', name: 'Selling price' };
  const key = level?.id ?? BASE_PRICE_KEY;
  const val = price?.[key] ?? price?.[BASE_PRICE_KEY] ?? cur.base?.toFixed(2) ?? '';
  return { ...names, key, isBase: true, cur: cur.base, val };
}

function levelPriceRow({ cur, price }: ReceiptLine, level: PriceLevel): ReceiptPriceRow {
  const current = cur.tiers[level.id] ?? null;
  const val = price?.[level.id] ?? current?.toFixed(2) ?? '';
  return { ...namesOf(level), key: level.id, isBase: false, cur: current, val };
}

function namesOf({ id, code, name }: PriceLevel) {
  return { levelId: id, code: (code ?? name.slice(0, 3)).toUpperCase(), name };
}

export function isNewPrice({ cur, val }: ReceiptPriceRow): boolean {
  const price = typedPrice(val);
  return price !== null && (cur === null || Math.abs(price - cur) >= 0.005);
}

/** What keeps a new price from being saved: none of 0 is ever applied. */
export function priceProblem(row: ReceiptPriceRow): string | null {
  const price = readNumber(row.val, null);
  if (price === 'unreadable' || (isNewPrice(row) && !(Number(price) > 0)))
    return `Enter a price above 0 for ${row.name}`;
  return price === null || isWholeCentavos(price) ? null : `Enter the price for ${row.name} in whole centavos`;
}

/**
 * What a line keeps of the typed prices: only those that change something. Null if none does. What others have staged for
 * levels without a row stays, as not everybody may see the levels.
 */
export function newPrices(rows: readonly ReceiptPriceRow[], staged: NewPrices | null): NewPrices | null {
  const hidden = Object.entries(staged ?? {}).filter(
    // The usual level repeats the selling price.
    ([key, val]) => val !== staged?.[BASE_PRICE_KEY] && !rows.some((row) => row.key === key),
  );
  const changed = [...rows.filter(isNewPrice).map(({ key, val }) => [key, val]), ...hidden];
  return changed.length === 0 ? null : Object.fromEntries(changed);
}

/** What the delivery does to the product's prices; null where they stay. */
export function linePriceUpdate({ price }: ReceiptLine, levels: readonly PriceLevel[]): PriceUpdate | null {
  if (price === null) return null;
  const { [BASE_PRICE_KEY]: base, ...others } = price;
  const usual = levels.find(({ isDefault }) => isDefault)?.id;
  const tiers = usual !== undefined && base !== undefined ? { [usual]: base, ...others } : others;
  return {
    selling_price: typedPrice(tiers[usual ?? ''] ?? base ?? ''),
    price_levels: Object.entries(tiers).flatMap(([id, typed]) => {
      const amount = typedPrice(typed);
      return amount === null ? [] : [{ price_level_id: id, price: amount }];
    }),
  };
}

/** The prices that a markup on the new cost gives. The other levels keep their ratio to the selling price. */
export function applyMarkup(line: ReceiptLine, levels: readonly PriceLevel[], percent: number): Record<string, string> {
  const price = priceFromMarkup(baseUnitCost(line), percent);
  if (Number.isNaN(price)) return {};
  const { base } = line.cur;
  return Object.fromEntries(
    priceRows(line, levels).flatMap(({ key, isBase, cur }) => {
      if (isBase) return [[key, price.toFixed(2)]];
      if (cur === null) return [];
      const ratio = base !== null && base > 0 ? cur / base : 1;
      return [[key, (price * ratio).toFixed(2)]];
    }),
  );
}

/** In percent: what the current selling price earns on the new cost. */
export function currentMarkup(line: ReceiptLine): number {
  return impliedMarkup(baseUnitCost(line), line.cur.base) ?? 25;
}
