import { amountOf } from '@/rules/amountOf';
import { USUAL_TERMS } from '@/rules/paymentTerms';

import type { CreditSettings, CustomerCredit } from './credit';

/** The credit settings of an account as their form holds them. */
export interface CreditSettingsDraft {
  /** Blank for none. */
  creditLimit: string;
  paymentTerms: string;
  interestRate: string;
  gracePeriodDays: string;
  reason: string;
}

export function settingsDraft({
  creditLimit,
  terms,
  interestRate,
  gracePeriodDays,
}: CustomerCredit): CreditSettingsDraft {
  return {
    creditLimit: creditLimit === 0 ? '' : String(creditLimit),
    paymentTerms: terms ?? USUAL_TERMS,
    interestRate: String(interestRate),
    gracePeriodDays: String(gracePeriodDays),
    reason: '',
  };
}

export function settingsOf(draft: CreditSettingsDraft): CreditSettings {
  return {
    creditLimit: amountOf(draft.creditLimit) ?? 0,
    paymentTerms: draft.paymentTerms,
    interestRate: amountOf(draft.interestRate) ?? 0,
    gracePeriodDays: amountOf(draft.gracePeriodDays) ?? 0,
    reason: draft.reason,
  };
}
