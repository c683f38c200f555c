import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { putChanges, type Edited } from '@/client/http/putChanges';
import { recordOf } from '@/client/http/recordOf';
import { currencySymbol } from '@/rules/displayPrefs';
import type { LoyaltyConfig } from '@/rules/records/LoyaltyRecords';
import { bool, num, type Untrusted } from '@/rules/wire';

import { intInRange } from './intInRange';

/** How customers earn and redeem points. Numbers are texts, so that a form can hold whatever is typed. */
export interface LoyaltyForm {
  enabled: boolean;
  /** Points for each peso spent. */
  earnRate: string;
  /** Points that are worth a peso. */
  pointsPerPeso: string;
  minRedeem: string;
  /** In one sale; 0 for any number. */
  maxRedeem: string;
  /** 0 for never. */
  expiryMonths: string;
  fromPos: boolean;
  fromOrders: boolean;
}

export async function fetchLoyalty(): Promise<LoyaltyForm> {
  const { data } = await api.get<unknown>(EP.SETTINGS.LOYALTY);
  return mapLoyalty(recordOf(data));
}

export async function saveLoyalty(form: Edited<LoyaltyForm>): Promise<void> {
  await putChanges(EP.SETTINGS.LOYALTY, form, loyaltyBody);
}

export function mapLoyalty(config: Untrusted<LoyaltyConfig>): LoyaltyForm {
  return {
    enabled: bool(config.is_enabled, true),
    earnRate: String(num(config.earn_rate ?? 1)),
    pointsPerPeso: String(num(config.points_per_peso ?? 100)),
    minRedeem: String(num(config.minimum_redeem_points ?? 500)),
    maxRedeem: String(num(config.maximum_redeem_per_transaction)),
    expiryMonths: String(num(config.points_expiry_months)),
    fromPos: bool(config.earn_from_pos, true),
    fromOrders: bool(config.earn_from_orders, true),
  };
}

export function loyaltyBody(form: LoyaltyForm): LoyaltyConfig {
  return {
    is_enabled: form.enabled,
    earn_rate: Number(form.earnRate),
    points_per_peso: Number(form.pointsPerPeso),
    minimum_redeem_points: Number(form.minRedeem),
    maximum_redeem_per_transaction: Number(form.maxRedeem),
    points_expiry_months: Number(form.expiryMonths),
    earn_from_pos: form.fromPos,
    earn_from_orders: form.fromOrders,
  };
}

interface LoyaltyProblem {
  field: keyof LoyaltyForm;
  text: string;
}

/** The first thing that keeps the settings from being saved. */
export function loyaltyProblem(form: LoyaltyForm): LoyaltyProblem | null {
  const one = `${currencySymbol()}1`;
  const rate = form.earnRate.trim() === '' ? Number.NaN : Number(form.earnRate);
  if (!(rate >= 0 && rate < 100)) {
    return { field: 'earnRate', text: `Points earned per ${one} must be between 0 and 99.9999` };
  }
  const whole = [
    { field: 'pointsPerPeso', least: 1, text: `Points needed per ${one} must be a whole number, at least 1` },
    { field: 'minRedeem', least: 0, text: 'Minimum points to redeem must be a whole number' },
    { field: 'maxRedeem', least: 0, text: 'Max points per transaction must be a whole number' },
    { field: 'expiryMonths', least: 0, text: 'Expiry months must be a whole number' },
  ] as const;
  return whole.find(({ field, least }) => intInRange(form[field], least, Number.MAX_SAFE_INTEGER) === null) ?? null;
}
