import type { PosCatalogProduct } from '@/rules/records/PosCatalogProduct';

import type { OrderLevels } from './orderLine';

export interface LevelNames {
  byId: ReadonlyMap<string, string>;
  /** Of the level that everybody gets who has no other. */
  usual: string;
}

/** From the catalogue itself: not everybody who sells may read the shop's list of price levels. */
export function levelNames(products: readonly PosCatalogProduct[]): LevelNames {
  const byId = new Map<string, string>();
  let usual = 'Standard';
  for (const { price_tiers: tiers } of products) {
    for (const { price_level_id: id, name, is_default: isDefault } of tiers) {
      byId.set(id, name);
      if (isDefault) usual = name;
    }
  }
  return { byId, usual };
}

export function levelName({ byId, usual }: LevelNames, { customer, order }: OrderLevels): string {
  return byId.get(customer ?? '') ?? byId.get(order ?? '') ?? usual;
}
