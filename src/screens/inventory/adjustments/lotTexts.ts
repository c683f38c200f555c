import type { AdjustBatch } from '@/client/inventory/adjustments';
import { fmt } from '@/rules/fmt';

export function lotName({ lot, batchNo, variantName }: AdjustBatch): string {
  return [lot ?? batchNo ?? 'Batch', variantName].filter((part) => part !== null).join(' · ');
}

/** "Exp 03/01/2026 · 5 left · expired" */
export function lotFacts({ expiry, remaining, isExpired }: AdjustBatch): string {
  const facts = [
    expiry !== null && `Exp ${fmt.dateShort(expiry)}`,
    `${fmt.exactQty(remaining)} left`,
    isExpired && 'expired',
  ];
  return facts.filter(Boolean).join(' · ');
}
