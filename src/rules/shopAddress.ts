import type { ShopProfile } from './records/TenantRecord';
import { str, type Untrusted } from './wire';

/** A shop's address on one line; an empty text where it has none. */
export function shopAddress(shop: Untrusted<ShopProfile>): string {
  const parts = (['address', 'city', 'province', 'postal_code'] as const).map((field) => str(shop[field])?.trim());
  return parts.filter(Boolean).join(', ');
}
