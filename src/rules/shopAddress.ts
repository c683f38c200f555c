import { str } from './wire';

/** A shop's address on one line; an empty text where it has none. */
export function shopAddress(shop: Record<string, unknown>): string {
  const parts = ['address', 'city', 'province', 'postal_code'].map((field) => str(shop[field])?.trim());
  return parts.filter(Boolean).join(', ');
}
