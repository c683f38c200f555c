import type { CustomerDraft } from '@/client/customers/customerDraft';
import { isEmail } from '@/rules/isEmail';
import { readNumber } from '@/rules/readNumber';

type Errors = { [Field in keyof CustomerDraft]?: string };

/** What is wrong with each field. Each address shows its own errors. */
export function customerErrors(draft: CustomerDraft): Errors {
  const errors: Errors = {};
  if (draft.type === 'company') {
    if (isBlank(draft.companyName)) errors.companyName = 'Company name is required';
  } else {
    if (isBlank(draft.firstName)) errors.firstName = 'First name is required';
    if (isBlank(draft.lastName)) errors.lastName = 'Last name is required';
  }
  if (!isBlank(draft.email) && !isEmail(draft.email)) errors.email = 'Enter a valid email';
  const limit = readNumber(draft.creditLimit, 0);
  if (limit === 'unreadable' || limit < 0) errors.creditLimit = 'Enter an amount of 0 or more';
  if (draft.addresses.some(({ line1 }) => isBlank(line1))) errors.addresses = '';
  return errors;
}

const PLACES: readonly [string, readonly (keyof CustomerDraft)[]][] = [
  ['name', ['firstName', 'lastName', 'companyName']],
  ['email', ['email']],
  ['credit limit', ['creditLimit']],
  ['address line 1', ['addresses']],
];

/** Where the errors are, for people who have scrolled away from them. Null if there are none. */
export function whatToCheck(isWrong: (field: keyof CustomerDraft) => boolean): string | null {
  const places = PLACES.filter(([, fields]) => fields.some(isWrong)).map(([place]) => place);
  return places.length > 0 ? `Check the ${places.join(', ')}` : null;
}

export function isBlank(text: string): boolean {
  return text.trim() === '';
}
