import type { LevelDraft } from '@/client/products/priceLevels';

/** What keeps a price level from being saved. */
export function levelErrors({ name, markup }: LevelDraft) {
  const percent = Number(markup);
  return {
    name: name.trim() === '' ? '' : undefined,
    markup: percent >= 0 && percent <= 1000 ? undefined : 'Markup must be between 0 and 1000.',
  };
}
