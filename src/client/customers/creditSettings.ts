import { isLocalBackend } from '@/rules/activeMode';
import { amountOf } from '@/rules/amountOf';
import { SERVER_TERMS, TERMS, USUAL_TERMS } from '@/rules/paymentTerms';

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

/** The terms that an account can be given. */
export function termChoices(): readonly string[] {
  return isLocalBackend() ? TERMS : SERVER_TERMS;
}

export function settingsDraft({
  creditLimit,
  terms,
  interestRate,
  gracePeriodDays,
}: CustomerCredit): CreditSettingsDraft {
  return {
    creditLimit: creditLimit === 0 ? '' : String(creditLimit),
    paymentTerms: terms ?? (isLocalBackend() ? USUAL_TERMS : SERVER_TERMS[0]),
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
