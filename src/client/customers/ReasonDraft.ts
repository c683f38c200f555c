/** Why somebody changes an account by hand, and by how much where that is asked. */
export interface ReasonDraft {
  amount: string;
  reason: string;
}

export const NO_REASON: ReasonDraft = { amount: '', reason: '' };
