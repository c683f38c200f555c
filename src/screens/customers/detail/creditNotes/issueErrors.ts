import type { CreditNoteDraft } from '@/client/customers/creditNotes';
import { readMoney } from '@/rules/readMoney';

/** An amount that is still missing shows by the button alone. */
export function issueErrors({ amount }: CreditNoteDraft): { amount?: string } {
  const value = readMoney(amount, 0);
  return value === 'unreadable' || value < 0.005 ? { amount: '' } : {};
}
