import { intInRange } from '@/client/settings/intInRange';
import type { PreferencesForm } from '@/client/settings/tenantSettings';

export function preferencesErrors({ lowStockDays, expiryDays }: Pick<PreferencesForm, 'lowStockDays' | 'expiryDays'>) {
  return {
    lowStockDays: intInRange(lowStockDays, 1, 90) === null ? 'Enter 1 to 90 days' : undefined,
    expiryDays: intInRange(expiryDays, 1, 180) === null ? 'Enter 1 to 180 days' : undefined,
  };
}
