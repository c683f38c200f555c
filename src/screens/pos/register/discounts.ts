import type { DiscountTypeRecord } from '@/rules/records/DiscountTypeRecord';
import { fmt } from '@/rules/fmt';

/** What a discount applies to: the whole sale, or one of its lines. */
export type DiscountScope = 'transaction' | 'line_item';

const DISCOUNT_ID_MAX_LENGTH = 100;

export function discountsForScope(types: readonly DiscountTypeRecord[], scope: DiscountScope): DiscountTypeRecord[] {
  return types.filter((type) => type.is_active && (type.applies_to ?? 'transaction') === scope);
}

/** The number of a holder's card as it is printed on the receipt. */
export function sanitizeDiscountId(value: string | null): string {
  return (value ?? '').replace(/[^A-Za-z0-9-]/g, '').slice(0, DISCOUNT_ID_MAX_LENGTH);
}

export function discountValue({ type, value }: DiscountTypeRecord): string {
  return type === 'percentage' ? `${Number(value)}%` : fmt.money(value);
}

export function discountNeeds({ requires_id: id, requires_approval: approval }: DiscountTypeRecord): string {
  return [id && 'ID required', approval && 'Manager approval'].filter(Boolean).join(' · ');
}
