import type { DiscountDraft } from '@/client/admin/discountTypes';
import { readNumber } from '@/rules/readNumber';

/** What keeps a discount type from being saved. Required fields that are empty only disable the button. */
export function discountErrors(draft: DiscountDraft) {
  const { id, name, code, type, value, philhealth, requiresVatExemption } = draft;
  const removesAmount = type === 'fixed_amount' && requiresVatExemption && !philhealth;
  return {
    name: name.trim() === '' ? '' : undefined,
    code: id === undefined ? codeError(code) : undefined,
    value: valueError(value, type === 'percentage' ? 100 : Infinity, philhealth),
    requiresVatExemption: removesAmount ? 'A discount that removes VAT must be a percentage.' : undefined,
  };
}

function codeError(code: string): string | undefined {
  if (code === '') return '';
  return /^[a-z0-9_]+$/.test(code) ? undefined : 'Lowercase letters, numbers and underscores only.';
}

function valueError(text: string, most: number, philhealth: boolean): string | undefined {
  const value = readNumber(text, '');
  if (value === '') return '';
  if (value !== 'unreadable' && value >= 0 && (philhealth || value <= most)) return undefined;
  return most === 100 ? 'Enter 0 to 100.' : 'Enter 0 or more.';
}
