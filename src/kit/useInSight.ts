import { useContext, useEffect, useRef } from 'react';
import type { View } from 'react-native';

import { InSightContext } from './InSightContext';

/** Gives a ref for a part of the page, to which the page scrolls once `wanted` is true. */
export function useInSight(wanted: boolean) {
  const part = useRef<View>(null);
  const bringInSight = useContext(InSightContext);
  useEffect(() => {
    if (wanted && part.current) bringInSight(part.current);
  }, [wanted, bringInSight]);
  return part;
}
