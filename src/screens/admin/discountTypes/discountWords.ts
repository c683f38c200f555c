import type { DISCOUNT_MODULES, DiscountTypeRow } from '@/client/admin/discountTypes';

export const KINDS = [
  { value: 'percentage', label: 'Percentage' },
  { value: 'fixed_amount', label: 'Fixed amount' },
] as const;

export const SCOPES = [
  { value: 'transaction', label: 'Whole transaction' },
  { value: 'line_item', label: 'Line item' },
] as const;

const MODULES: Readonly<Record<string, string>> = {
  abc: 'ABC',
  pos: 'POS',
  pharmacy: 'Pharmacy',
} satisfies Record<(typeof DISCOUNT_MODULES)[number], string>;

export function moduleLabel(module: string): string {
  return MODULES[module] ?? module;
}

export function modulesText({ modules }: DiscountTypeRow): string {
  return modules.map(moduleLabel).join(', ') || 'All modules';
}

/** What the cashier needs for it, or else where it is offered. */
export function termsText(discount: DiscountTypeRow): string {
  const { requiresId, idLabel, requiresApproval } = discount;
  const needs = [requiresId && (idLabel ?? 'ID required'), requiresApproval && 'Approval'].filter(Boolean);
  return needs.join(' · ') || modulesText(discount);
}
