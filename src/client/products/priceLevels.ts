import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { saverOf } from '@/client/http/putChanges';
import type { PriceLevelRecord } from '@/rules/records/CatalogueRecords';
import { bool, num, pageOf, record, str, text, withBlanks } from '@/rules/wire';

export interface PriceLevel {
  id: string;
  name: string;
  code: string | null;
  description: string | null;
  /** In percent; 0 for a level without one. */
  markupPercent: number;
  sortOrder: number;
  /** Its prices are the products' selling prices. */
  isDefault: boolean;
  isActive: boolean;
}

/** A price level as its form holds it. */
export interface LevelDraft {
  /** Undefined for a new level. */
  id?: string;
  name: string;
  code: string;
  markup: string;
  description: string;
  sortOrder: string;
  isDefault: boolean;
  isActive: boolean;
}

export const NEW_LEVEL: LevelDraft = {
  name: '',
  code: '',
  markup: '',
  description: '',
  sortOrder: '0',
  isDefault: false,
  isActive: true,
};

/** Those in use, in the order that the shop gave them. */
export async function fetchPriceLevels(): Promise<PriceLevel[]> {
  const { data: reply } = await api.get<unknown>(EP.PRODUCTS.PRICE_LEVELS);
  return pageOf(reply, mapPriceLevel).rows.filter(({ isActive }) => isActive);
}

export const savePriceLevel = saverOf(EP.PRODUCTS.PRICE_LEVELS, EP.PRODUCTS.PRICE_LEVEL, levelBody);

export async function deletePriceLevel(id: string): Promise<void> {
  await api.delete(EP.PRODUCTS.PRICE_LEVEL(id));
}

export function mapPriceLevel(wire: unknown): PriceLevel {
  const level = record<PriceLevelRecord>(wire);
  return {
    id: text(level.id),
    name: text(level.name),
    code: str(level.code),
    description: str(level.description),
    markupPercent: num(level.markup_percent),
    sortOrder: num(level.sort_order),
    isDefault: bool(level.is_default, false),
    isActive: level.is_active !== false,
  };
}

export function levelDraft({ markupPercent, ...level }: PriceLevel): LevelDraft {
  const markup = markupPercent === 0 ? '' : String(markupPercent);
  return { ...withBlanks(level), markup, sortOrder: String(level.sortOrder) };
}

/** An emptied field is cleared. */
export function levelBody({ name, code, markup, description, sortOrder, isDefault, isActive }: LevelDraft) {
  return {
    name: name.trim(),
    code: code.trim() || null,
    description: description.trim() || null,
    markup_percent: markup.trim() === '' ? null : Number(markup),
    sort_order: Number(sortOrder),
    is_default: isDefault,
    is_active: isActive,
  };
}
