import { useEffect, useEffectEvent, useRef } from 'react';
import type { View } from 'react-native';

export interface Refusable {
  /** Counts how often this line has kept the document from being saved. */
  refused: number;
  /** Brings it into sight then. */
  onRefused: (line: View) => void;
}

/** Gives the ref of the line's own view. */
export function useRefusedLine({ refused, onRefused }: Refusable) {
  const box = useRef<View>(null);
  const show = useEffectEvent(() => box.current && onRefused(box.current));
  useEffect(() => {
    if (refused > 0) show();
  }, [refused]);
  return box;
}
