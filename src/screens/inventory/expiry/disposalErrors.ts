import { UNREADABLE_COUNT } from '@/client/inventory/adjustments';
import type { DisposalDraft } from '@/client/inventory/expiry';
import { fmt } from '@/rules/fmt';
import { readNumber } from '@/rules/readNumber';

/** An empty quantity only disables the button. */
export function disposalErrors({ quantity, lot }: DisposalDraft) {
  const typed = readNumber(quantity, null);
  if (typed === null) return { quantity: '' };
  if (typed === 'unreadable') return { quantity: UNREADABLE_COUNT };
  if (typed <= 0) return { quantity: 'Enter a quantity above zero.' };
  return typed > lot.remaining ? { quantity: `Only ${fmt.exactQty(lot.remaining)} left in that lot.` } : {};
}
