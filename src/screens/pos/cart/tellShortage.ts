import { warn } from '@/platform/notices';

import type { Shortage } from './useCartStore';

/** The customer must not leave with more than the cart contains. */
export function tellShortage(shortage: Shortage, productName: string): void {
  if (shortage !== null) warn(shortage, productName);
}
