import type { DrawerBadge } from '@/kit/drawer/DrawerModel';

import type { GridField } from './FieldGrid';

const BADGE_TONES: Readonly<Record<string, DrawerBadge['tone'] | undefined>> = {
  success: 'green',
  warning: 'amber',
  danger: 'red',
  brand: 'blue',
  info: 'blue',
};

/** The rows of a drawer's section. */
export function fieldRows(fields: readonly GridField[]): { k: string; v: string }[] {
  return fields.map(({ l, v }) => ({ k: l, v: v ?? '' }));
}

export function toBadge(label: string, tone: string): DrawerBadge {
  return { label, tone: BADGE_TONES[tone] ?? 'neutral' };
}
