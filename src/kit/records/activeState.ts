import type { DrawerBadge } from '@/kit/drawer/DrawerModel';
import type { Tone } from '@/kit/theme/tones';

/** How a list's row shows whether its record is in use. */
export function activeRow(isActive: boolean, tone: Tone) {
  return {
    tone: isActive ? tone : 'muted',
    pill: isActive ? 'Active' : 'Inactive',
    pillTone: isActive ? 'success' : 'muted',
    muted: !isActive,
  } as const;
}

export function activeBadge(isActive: boolean): DrawerBadge {
  return isActive ? { label: 'Active', tone: 'green' } : { label: 'Inactive', tone: 'neutral' };
}
