import type { CreditSettingsDraft } from '@/client/customers/creditSettings';
import { readNumber } from '@/rules/readNumber';

/** What is wrong with each field. A missing reason only disables the button. */
export function settingsErrors({ creditLimit, interestRate, gracePeriodDays, reason }: CreditSettingsDraft) {
  return {
    creditLimit: within(creditLimit, Infinity) ? undefined : 'Enter an amount of 0 or more',
    interestRate: within(interestRate, 100) ? undefined : 'From 0 to 100',
    gracePeriodDays:
      within(gracePeriodDays, 365) && Number.isInteger(readNumber(gracePeriodDays, 0))
        ? undefined
        : 'Whole days, up to 365',
    reason: reason.trim().length < 3 ? '' : undefined,
  };
}

function within(text: string, most: number): boolean {
  const number = readNumber(text, 0);
  return number !== 'unreadable' && number >= 0 && number <= most;
}
