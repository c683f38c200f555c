import { useEffect, useEffectEvent, useRef } from 'react';
import type { View } from 'react-native';

import type { PriceLevel } from '@/client/products/priceLevels';

import type { EntryLine } from './EntryLine';
import type { ChangeLine } from './LineFields';

/** Only the line itself changes while one types: the others need not be drawn again. */
export interface LineProps {
  line: EntryLine;
  /** From 1. */
  no: number;
  /** When the goods came: their expiry is judged from there. */
  date: string;
  /** Someone has tried to save. */
  submitted: boolean;
  canPrice: boolean;
  levels: readonly PriceLevel[];
  onChange: ChangeLine;
  /** Counts how often this line has kept the delivery from being saved. */
  refused: number;
  /** Brings it into sight then. */
  onRefused: (line: View) => void;
  /** Opens the selling prices of the line. */
  onPrice: (line: EntryLine) => void;
}

/** Gives the ref of the line's own view. */
export function useRefusedLine({ refused, onRefused }: Pick<LineProps, 'refused' | 'onRefused'>) {
  const box = useRef<View>(null);
  const show = useEffectEvent(() => box.current && onRefused(box.current));
  useEffect(() => {
    if (refused > 0) show();
  }, [refused]);
  return box;
}
