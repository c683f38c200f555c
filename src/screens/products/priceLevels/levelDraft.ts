import type { PriceLevel, PriceLevelBody } from '@/client/products/priceLevels';

/** A price level as its form holds it. */
export interface LevelDraft {
  /** Without one, the level is new. */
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

export function levelDraft(level: PriceLevel): LevelDraft {
  const { id, name, code, markupPercent, description, sortOrder, isDefault, isActive } = level;
  return {
    id,
    name,
    code: code ?? '',
    markup: markupPercent === 0 ? '' : String(markupPercent),
    description: description ?? '',
    sortOrder: String(sortOrder),
    isDefault,
    isActive,
  };
}

export function isMarkupValid(markup: string): boolean {
  const percent = Number(markup);
  return percent >= 0 && percent <= 1000;
}

export function levelBody({ name, code, markup, description, sortOrder, ...flags }: LevelDraft): PriceLevelBody {
  return {
    name: name.trim(),
    code: code.trim() || null,
    description: description.trim() || null,
    markup_percent: markup.trim() === '' ? null : Number(markup),
    sort_order: Number(sortOrder),
    is_default: flags.isDefault,
    is_active: flags.isActive,
  };
}
