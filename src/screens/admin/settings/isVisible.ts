import { moduleEnabled, userHasAll, userHasPermission } from '@/client/session/access';
import { isLocalBackend } from '@/rules/activeMode';
import type { AuthUser } from '@/rules/records/AuthUser';

export interface PageRule {
  group: 'business' | 'device';
  /** For data that only exists on this device. */
  localOnly?: boolean;
  needsLoyalty?: boolean;
}

/** Whether a page of the settings is offered to somebody in this mode. */
export function isVisible(
  { group, localOnly = false, needsLoyalty = false }: PageRule,
  user: AuthUser | null,
): boolean {
  if (localOnly && !isLocalBackend()) return false;
  if (group === 'device') return true;
  const hasLoyalty =
    moduleEnabled(user, 'loyalty') && userHasAll(user, ['loyalty.config.read', 'loyalty.config.manage']);
  return userHasPermission(user, 'settings.manage') && (!needsLoyalty || hasLoyalty);
}
