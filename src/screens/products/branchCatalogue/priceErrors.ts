import type { BranchProductDraft } from '@/client/products/branchProducts';
import { readNumber } from '@/rules/readNumber';

/** What keeps a branch's price from being saved. Without one, the default price applies. */
export function priceErrors({ price }: BranchProductDraft) {
  const amount = readNumber(price, 0);
  return { price: amount === 'unreadable' || amount < 0 ? 'Enter an amount of 0 or more' : undefined };
}
