import { useContext, useEffect, useRef } from 'react';
import type { View } from 'react-native';

import { InSightContext } from './InSightContext';

/** The page scrolls to the part with this ref as soon as it is wanted. */
export function useInSight(wanted: boolean) {
  const part = useRef<View>(null);
  const bringInSight = useContext(InSightContext);
  useEffect(() => {
    if (wanted && part.current) bringInSight(part.current);
  }, [wanted, bringInSight]);
  return part;
}
