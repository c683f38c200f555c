import type { ExpiryEntry } from '@/client/inventory/expiry';
import { fmt } from '@/rules/fmt';
import { inUnits } from '@/rules/inUnits';

/** The days within which a lot should be sold first or returned to the supplier. */
const SOON = 7;

export function expiryTone({ daysLeft }: Pick<ExpiryEntry, 'daysLeft'>): 'danger' | 'warning' | 'muted' {
  if (daysLeft === null || daysLeft > SOON) return 'muted';
  return daysLeft < 0 ? 'danger' : 'warning';
}

export function expiryWords({ daysLeft }: Pick<ExpiryEntry, 'daysLeft'>): string {
  if (daysLeft === null) return '';
  if (daysLeft === 0) return 'today';
  return daysLeft < 0 ? `expired ${-daysLeft}d` : `${daysLeft}d left`;
}

export function isDisposable({ pendingDisposal, remaining, warehouseId }: ExpiryEntry): boolean {
  return !pendingDisposal && remaining > 0 && warehouseId !== null;
}

/** "Syrup · lot A-1 · 10 bottles left" */
export function lotLine({ product, unit, lot, remaining }: ExpiryEntry): string {
  return [product, lot !== null && `lot ${lot}`, `${inUnits(remaining, unit, fmt.exactQty)} left`]
    .filter(Boolean)
    .join(' · ');
}
