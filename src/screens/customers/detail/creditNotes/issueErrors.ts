import type { CreditNoteDraft } from '@/client/customers/creditNotes';
import { readNumber } from '@/rules/readNumber';

/** An amount that is still missing shows by the button alone. */
export function issueErrors({ amount }: CreditNoteDraft): { amount?: string } {
  const value = readNumber(amount, 0);
  return value === 'unreadable' || value < 0.005 ? { amount: '' } : {};
}
