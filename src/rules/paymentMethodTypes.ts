/** In the order in which forms offer them. */
export const PAYMENT_METHOD_TYPES = ['cash', 'bank', 'ewallet', 'card', 'check', 'other'] as const;

/** How money is handed over. "account" is a charge to the customer: no form offers it. */
export type PaymentMethodType = (typeof PAYMENT_METHOD_TYPES)[number] | 'account';

interface MethodTraits {
  /** Stands below the method's name at the register. */
  hint: string;
  /** It lies in the drawer, so that change can come back. */
  isCash: boolean;
  /** The payment is found again by a number that somebody else gave it. */
  hasReference: boolean;
  /** It names a bank, an account or a check. */
  hasBankDetails: boolean;
  /** The customer owes it from then on, so no debt is paid with it. */
  isDebt: boolean;
}

/** What follows from a type. What else does belongs here too, in place of a comparison elsewhere. */
export const METHOD_TRAITS: Readonly<Record<PaymentMethodType, MethodTraits>> = {
  cash: { hint: 'Opens drawer', isCash: true, hasReference: false, hasBankDetails: false, isDebt: false },
  bank: { hint: 'Bank details', isCash: false, hasReference: true, hasBankDetails: true, isDebt: false },
  ewallet: { hint: 'E-wallet', isCash: false, hasReference: true, hasBankDetails: false, isDebt: false },
  card: { hint: 'Card terminal', isCash: false, hasReference: true, hasBankDetails: false, isDebt: false },
  check: { hint: 'Check details', isCash: false, hasReference: false, hasBankDetails: true, isDebt: false },
  other: { hint: 'Other', isCash: false, hasReference: true, hasBankDetails: false, isDebt: false },
  account: { hint: 'Other', isCash: false, hasReference: true, hasBankDetails: false, isDebt: true },
};

/** What a server or an older device calls by another word counts as "other". */
export function readMethodType(value: unknown): PaymentMethodType {
  const types: readonly PaymentMethodType[] = [...PAYMENT_METHOD_TYPES, 'account'];
  return types.find((type) => type === value) ?? 'other';
}
