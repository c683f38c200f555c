import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard, TextInput } from 'react-native';

import { hearScans, passScan } from './scans';

const UNSEEN = { position: 'absolute', width: 1, height: 1, padding: 0, opacity: 0 } as const;

/** By then, what has just opened or closed has settled who has the focus. */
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
    const listen = () => {
      if (TextInput.State.currentlyFocusedInput() === null) field.current?.focus();
    };
    // Of the field before it the keyboard would stay.
    if (sheets === 0) Keyboard.dismiss();
    const opened = setTimeout(listen, OPENING_MS);
    const left = Keyboard.addListener('keyboardDidHide', listen);
    return () => {
      clearTimeout(opened);
      left.remove();
    };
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
