import { useEffect, useEffectEvent } from 'react';
import { Keyboard } from 'react-native';

import { hearScans } from './scans';
import { focusUnseenField } from './UnseenField';

/** By then, what has just opened or closed has settled who has the focus. */
const OPENING_MS = 300;

export interface StrayScansProps {
  onScan: (code: string) => void;
  /** How many sheets cover the page. Each may have a field that keeps the focus. */
  sheets?: number;
}

/** Hears what is scanned while no field has the focus, or into a field that takes no codes. */
export function StrayScans({ onScan, sheets = 0 }: StrayScansProps) {
  const hear = useEffectEvent(onScan);
  useEffect(() => hearScans((code) => hear(code)), []);
  useEffect(() => {
    // Of the field before it the keyboard would stay.
    if (sheets === 0) Keyboard.dismiss();
    const opened = setTimeout(focusUnseenField, OPENING_MS);
    const left = Keyboard.addListener('keyboardDidHide', focusUnseenField);
    return () => {
      clearTimeout(opened);
      left.remove();
    };
  }, [sheets]);
  return null;
}
