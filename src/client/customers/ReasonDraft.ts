/** The reason for changing an account by hand, and the amount where one is needed. */
export interface ReasonDraft {
  amount: string;
  reason: string;
}

export const NO_REASON: ReasonDraft = { amount: '', reason: '' };
