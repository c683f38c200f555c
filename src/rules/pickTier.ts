import type { PriceTier } from './records/PosCatalogProduct';

/** The customer's own price level comes first, then the one of the sales channel, then the default. */
export function pickTier(
  tiers: readonly PriceTier[],
  customerLevelId: string | null,
  channelLevelId: string | null,
): PriceTier | null {
  const ofLevel = (id: string | null) => (id === null ? undefined : tiers.find((tier) => tier.price_level_id === id));
  return ofLevel(customerLevelId) ?? ofLevel(channelLevelId) ?? tiers.find((tier) => tier.is_default) ?? null;
}
