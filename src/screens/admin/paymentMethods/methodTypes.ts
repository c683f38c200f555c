import { PAYMENT_METHOD_TYPES } from '@/rules/paymentMethodTypes';

const LABELS: Readonly<Record<string, string>> = {
  cash: 'Cash',
  bank: 'Bank',
  ewallet: 'E-wallet',
  card: 'Card',
  check: 'Check',
  other: 'Other',
} satisfies Record<(typeof PAYMENT_METHOD_TYPES)[number], string>;

export function typeLabel(type: string): string {
  return LABELS[type] ?? type;
}

export const TYPE_CHOICES = PAYMENT_METHOD_TYPES.map((value) => ({ value, label: typeLabel(value) }));
