import type { CreditNoteDraft } from '@/client/customers/creditNotes';
import { readNumber } from '@/rules/readNumber';

/** A missing amount only disables the button. */
export function issueErrors({ amount }: CreditNoteDraft): { amount?: string } {
  const value = readNumber(amount, 0);
  return value === 'unreadable' || value < 0.005 ? { amount: '' } : {};
}
