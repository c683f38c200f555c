import { isUnreadable } from '@/platform/isDamaged';
import { hadShop } from '@/platform/shopMark';

/** The device has had a shop, and nothing of it is left to open. */
export class LostShopError extends Error {
  override message = 'A shop was kept on this device, but its data is gone. Restore your latest backup, or begin anew.';
}

/** What finds nobody and nothing here asks this before it takes the device for a new one. */
export function refuseLostShop(): null {
  if (hadShop()) throw new LostShopError();
  return null;
}

/** Whether a failure leaves only a backup or a new beginning. A full disk, a second tab or a newer version don't. */
export function shopToRescue(failure: unknown): 'damaged' | 'lost' | null {
  if (failure instanceof LostShopError) return 'lost';
  return isUnreadable(failure) ? 'damaged' : null;
}
