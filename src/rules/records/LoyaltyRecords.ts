import type { Pesos } from '@/rules/money';

/** A customer's points, and the terms on which they are earned and redeemed. */
export interface LoyaltyAccount {
  balance: number;
  peso_equivalent: Pesos;
  total_earned: number;
  total_redeemed: number;
  can_redeem: boolean;
  minimum_redeem_points: unknown;
  points_per_peso: unknown;
  earn_rate: unknown;
}

export interface LoyaltyEntryRecord {
  id: string;
  type: string;
  transacted_at: string;
  description: string | null;
  performed_by: string | null;
  /** Negative for points that were redeemed or taken away. */
  points: number;
  balance_after: number;
}

/** The settings exactly as they were saved, so they have to be converted before use. */
export interface LoyaltyConfig {
  is_enabled: unknown;
  /** Points for each peso of a document's total. */
  earn_rate: unknown;
  points_per_peso: unknown;
  minimum_redeem_points: unknown;
  maximum_redeem_per_transaction: unknown;
  points_expiry_months: unknown;
  earn_from_pos: unknown;
  earn_from_orders: unknown;
}
