import type { ReasonDraft } from '@/client/customers/ReasonDraft';
import { readNumber } from '@/rules/readNumber';

export interface ReasonRules {
  /** Any number but zero is accepted, with its sign. */
  amount?: 'any' | 'whole';
  /** The shortest accepted reason. */
  minReason: number;
}

/** Missing values only disable the button. */
export function reasonErrors({ amount: typed, reason }: ReasonDraft, { amount: kind, minReason }: ReasonRules) {
  const errors: { [Field in keyof ReasonDraft]?: string } = {};
  const amount = readNumber(typed, 0);
  if (kind && (amount === 0 || amount === 'unreadable')) errors.amount = '';
  if (kind === 'whole' && !Number.isInteger(amount)) errors.amount = '';
  if (reason.trim().length < minReason) errors.reason = '';
  return errors;
}
