import { useEffect, useEffectEvent } from 'react';

import { onBackAction } from '@/platform/backAction';

/** While active, Android's back button and the Escape key call `act`, and only the latest active one of the app. */
export function useBackAction(active: boolean, act: () => void): void {
  const latest = useEffectEvent(act);
  useEffect(() => (active ? onBackAction(() => latest()) : undefined), [active]);
}
