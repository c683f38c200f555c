/*
 * Turns an account's credit record into form text and sends the edited text back as numbers. A
 * save gives putChanges the draft, the function that builds the request body, and a fresh read of
 * the account in the same draft shape. The terms on offer depend on whether the backend is local.
 */
import { EP } from '@/client/http/endpoints';
import { putChanges, type Edited } from '@/client/http/putChanges';
import { isLocalBackend } from '@/rules/activeMode';
import { amountOf } from '@/rules/amountOf';
import { SERVER_TERMS, TERMS, USUAL_TERMS } from '@/rules/paymentTerms';

import { fetchCredit, type CustomerCredit } from './credit';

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

/**
 * A limit of 0 shows as blank, and settingsBody sends blank as 0, so both mean the same. The
 * reason starts empty because it belongs to one change.
 */
export function settingsDraft(credit: CustomerCredit): CreditSettingsDraft {
  return {
    creditLimit: credit.creditLimit === 0 ? '' : String(credit.creditLimit),
    paymentTerms: credit.terms ?? (isLocalBackend() ? USUAL_TERMS : SERVER_TERMS[0]),
    interestRate: String(credit.interestRate),
    gracePeriodDays: String(credit.gracePeriodDays),
    reason: '',
  };
}

export async function saveCreditSettings(customerId: string, draft: Edited<CreditSettingsDraft>): Promise<void> {
  await putChanges(EP.CUSTOMERS.CREDIT(customerId), draft, settingsBody, {
    read: async () => settingsDraft(await fetchCredit(customerId)),
    resets: ['credit_limit', 'reason'],
  });
}

function settingsBody(draft: CreditSettingsDraft) {
  return {
    credit_limit: amountOf(draft.creditLimit) ?? 0,
    payment_terms: draft.paymentTerms,
    interest_rate: amountOf(draft.interestRate) ?? 0,
    grace_period_days: amountOf(draft.gracePeriodDays) ?? 0,
    reason: draft.reason.trim(),
  };
}
