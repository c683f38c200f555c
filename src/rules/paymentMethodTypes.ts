/** In the order in which forms offer them. */
export const PAYMENT_METHOD_TYPES = ['cash', 'bank', 'ewallet', 'card', 'check', 'other'] as const;

/** How money is handed over. "account" charges the customer, and no form offers it. */
export type PaymentMethodType = (typeof PAYMENT_METHOD_TYPES)[number] | 'account';

interface MethodTraits {
  /** Shown below the method's name at the register. */
  hint: string;
  /** The money goes into the drawer, so change can be given. */
  isCash: boolean;
  /** The payment has a reference number from the bank, wallet or card terminal. */
  hasReference: boolean;
  /** The payment needs a bank, an account or a check number. */
  hasBankDetails: boolean;
  /** The customer owes the amount from then on, so no debt can be paid with it. */
  isDebt: boolean;
}

/** What depends on a payment method's type. Add further rules here, instead of comparing types elsewhere. */
export const METHOD_TRAITS: Readonly<Record<PaymentMethodType, MethodTraits>> = {
  cash: { hint: 'Opens drawer', isCash: true, hasReference: false, hasBankDetails: false, isDebt: false },
  bank: { hint: 'Bank details', isCash: false, hasReference: true, hasBankDetails: true, isDebt: false },
  ewallet: { hint: 'E-wallet', isCash: false, hasReference: true, hasBankDetails: false, isDebt: false },
  card: { hint: 'Card terminal', isCash: false, hasReference: true, hasBankDetails: false, isDebt: false },
  check: { hint: 'Check details', isCash: false, hasReference: false, hasBankDetails: true, isDebt: false },
  other: { hint: 'Other', isCash: false, hasReference: true, hasBankDetails: false, isDebt: false },
  account: { hint: 'Other', isCash: false, hasReference: true, hasBankDetails: false, isDebt: true },
};

/** Types that a server or an older device calls by another name count as "other". */
export function readMethodType(value: unknown): PaymentMethodType {
  const types: readonly PaymentMethodType[] = [...PAYMENT_METHOD_TYPES, 'account'];
  return types.find((type) => type === value) ?? 'other';
}
