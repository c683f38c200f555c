import type { RoleRow } from '@/client/admin/roles';
import { counted } from '@/rules/fmt';

const KINDS = {
  owner: { label: 'Owner', words: 'Owner role', tone: 'warning', iconTone: 'warning', badge: 'amber' },
  system: { label: 'System', words: 'System role', tone: 'brand', iconTone: 'brand', badge: 'blue' },
  custom: { label: 'Custom', words: 'Custom role', tone: 'muted', iconTone: 'info', badge: 'neutral' },
} as const;

/** Whose role it is: the owner's, one that comes with the system, or one that the shop has made. */
export function kindOf({ isOwner, isSystem }: RoleRow) {
  if (isOwner) return KINDS.owner;
  return isSystem ? KINDS.system : KINDS.custom;
}

export function staffOf({ usersCount }: RoleRow): string {
  return counted(usersCount, 'staff member');
}
