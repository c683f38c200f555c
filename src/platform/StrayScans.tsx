import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard, TextInput } from 'react-native';

import { hearScans, passScan } from './scans';

const UNSEEN = { position: 'absolute', width: 1, height: 1, padding: 0, opacity: 0 } as const;

/** By then, a sheet that opens has focused its own field. */
const OPENING_MS = 300;

export interface StrayScansProps {
  onScan: (code: string) => void;
  /** How many sheets cover the page. Each may have a field that keeps the focus. */
  sheets?: number;
}

/**
 * Hears what is scanned while no field has the focus, or into a field that takes no codes. Android only sends keys to
 * fields, so this draws an invisible one that doesn't open the keyboard.
 */
export function StrayScans({ onScan, sheets = 0 }: StrayScansProps) {
  const field = useRef<TextInput>(null);
  const [typed, setTyped] = useState('');
  const hear = useEffectEvent(onScan);
  useEffect(() => hearScans((code) => hear(code)), []);
  useEffect(() => {
    if (sheets > 0) {
      const opened = setTimeout(() => {
        if (TextInput.State.currentlyFocusedInput() === null) field.current?.focus();
      }, OPENING_MS);
      return () => clearTimeout(opened);
    }
    // Of the field before it the keyboard would stay.
    Keyboard.dismiss();
    field.current?.focus();
    return undefined;
  }, [sheets]);
  return (
    <TextInput
      ref={field}
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      importantForAutofill="no"
      autoComplete="off"
      autoCorrect={false}
      showSoftInputOnFocus={false}
      caretHidden
      blurOnSubmit={false}
      value={typed}
      onChangeText={setTyped}
      onSubmitEditing={({ nativeEvent }) => {
        setTyped('');
        passScan(nativeEvent.text);
      }}
      style={UNSEEN}
    />
  );
}
