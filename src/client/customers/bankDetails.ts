import { isNoDate } from '@/rules/dateDigits';

import type { BankDetails } from './payments';

/** The fields of a bank transfer or a check, as typed. */
export interface BankFields {
  bank: string;
  accName: string;
  accNo: string;
  checkNo: string;
  /** A business day, or empty. */
  checkDate: string;
}

/** Null where there is nothing to tell. */
export function bankDetailsBody(fields: BankFields, isCheck: boolean, amount: number): BankDetails | null {
  const details = {
    bank_name: fields.bank.trim(),
    account_name: fields.accName.trim(),
    account_number: fields.accNo.trim(),
    ...(isCheck && { check_number: fields.checkNo.trim(), check_date: fields.checkDate }),
    check_amount: Math.max(0, amount),
  };
  const given = Object.entries(details).filter(([, value]) => Boolean(value));
  return given.length > 0 ? Object.fromEntries(given) : null;
}

/** The labels of fields without a value, where all of them are required. */
export function missingBankFields(fields: BankFields, isCheck: boolean): string[] {
  const asked: [string, string][] = [
    ['Bank name', fields.bank],
    ['Account name', fields.accName],
    ['Account no.', fields.accNo],
    ...(isCheck
      ? ([
          ['Check no.', fields.checkNo],
          ['Check date', isNoDate(fields.checkDate) ? '' : fields.checkDate],
        ] as [string, string][])
      : []),
  ];
  return asked.filter(([, value]) => value.trim() === '').map(([label]) => label);
}
