import type { AdjustBatch } from '@/client/inventory/adjustments';
import { fmt } from '@/rules/fmt';
import { inUnits } from '@/rules/inUnits';

export function lotName({ lot, batchNo, variantName }: AdjustBatch): string {
  return [lot ?? batchNo ?? 'Batch', variantName].filter((part) => part !== null).join(' · ');
}

/** "Exp 03/01/2026 · 5 boxes left · expired" */
export function lotFacts({ expiry, remaining, isExpired }: AdjustBatch, unit: string): string {
  const facts = [
    expiry !== null && `Exp ${fmt.dateShort(expiry)}`,
    `${inUnits(remaining, unit, fmt.exactQty)} left`,
    isExpired && 'expired',
  ];
  return facts.filter(Boolean).join(' · ');
}
