import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { underKey } from '@/client/http/underKey';
import type { Pesos } from '@/rules/money';
import { personName } from '@/rules/personName';
import type { LoyaltyAccount, LoyaltyEntryRecord } from '@/rules/records/LoyaltyRecords';
import { bool, num, pageOf, record, str, text } from '@/rules/wire';

/** A customer's points, and the terms on which they are earned and redeemed. */
export interface LoyaltySummary {
  balance: number;
  /** What the balance is worth. */
  peso: Pesos;
  earned: number;
  redeemed: number;
  minRedeem: number;
  canRedeem: boolean;
  /** How many points are worth one peso. */
  pointsPerPeso: number;
  /** How many points spending one peso earns, usually a small fraction. */
  earnRate: number;
}

export interface LoyaltyEntry {
  id: string;
  type: string;
  at: string | null;
  description: string | null;
  by: string | null;
  /** Below zero for points that went. */
  points: number;
  /** After this entry. */
  balance: number;
}

export async function fetchLoyalty(customerId: string): Promise<LoyaltySummary> {
  const { data } = await api.get<unknown>(EP.CUSTOMERS.LOYALTY(customerId));
  const loyalty = record(record<{ loyalty: LoyaltyAccount }>(data).loyalty);
  return {
    balance: num(loyalty.balance),
    peso: num(loyalty.peso_equivalent),
    earned: num(loyalty.total_earned),
    redeemed: num(loyalty.total_redeemed),
    minRedeem: num(loyalty.minimum_redeem_points),
    canRedeem: bool(loyalty.can_redeem, false),
    pointsPerPeso: num(loyalty.points_per_peso),
    earnRate: num(loyalty.earn_rate),
  };
}

/** The latest entries. */
export async function fetchLoyaltyTx(customerId: string): Promise<LoyaltyEntry[]> {
  const params = { page: 1, per_page: 15 };
  const { data } = await api.get<unknown>(EP.CUSTOMERS.LOYALTY_TRANSACTIONS(customerId), { params });
  return pageOf(data, mapLoyaltyEntry).rows;
}

export async function adjustLoyalty(customerId: string, points: number, reason: string, key: string) {
  await api.post(EP.CUSTOMERS.LOYALTY_ADJUST(customerId), { points, reason: reason.trim() }, underKey(key));
}

function mapLoyaltyEntry(wire: unknown): LoyaltyEntry {
  const entry = record<LoyaltyEntryRecord>(wire);
  return {
    id: text(entry.id),
    type: str(entry.type) ?? 'entry',
    at: str(entry.transacted_at),
    description: str(entry.description),
    by: str(entry.performed_by) ?? personName(entry.performed_by),
    points: num(entry.points),
    balance: num(entry.balance_after),
  };
}
