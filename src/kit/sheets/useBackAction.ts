import { useEffect, useLayoutEffect, useRef } from 'react';

import { onBackAction } from '@/platform/backAction';

/** While active, Android's back button and the Escape key call `act`, and only the latest active one of the app. */
export function useBackAction(active: boolean, act: () => void): void {
  // React never renews an effect event inside a memoised component, as a layer is one.
  const latest = useRef(act);
  useLayoutEffect(() => {
    latest.current = act;
  });
  useEffect(() => (active ? onBackAction(() => latest.current()) : undefined), [active]);
}
