import type { BranchDraft } from '@/client/admin/branches';
import { isEmail } from '@/rules/isEmail';

/** What keeps a branch from being saved. */
export function branchErrors({ name, email }: BranchDraft) {
  return {
    name: name.trim() === '' ? '' : undefined,
    email: email.trim() === '' || isEmail(email) ? undefined : '',
  };
}
