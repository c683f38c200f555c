import type { AddressDraft } from '@/client/customers/customerDraft';

/** A new default replaces the old one. */
export function withAddress(
  addresses: readonly AddressDraft[],
  index: number,
  change: Partial<AddressDraft>,
): readonly AddressDraft[] {
  return addresses.map((address, other) => {
    if (other === index) return { ...address, ...change };
    return change.isDefault ? { ...address, isDefault: false } : address;
  });
}
