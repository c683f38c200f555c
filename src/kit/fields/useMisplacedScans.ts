import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { TextInput } from 'react-native';

import { selectText } from '@/platform/selectText';

import type { PlainInputProps } from './PlainInput';
import { useMisplacedCode } from './useMisplacedCode';

/** A scanner types on without a pause, also on a device that is busy with each key. */
const PAUSE_MS = 400;

interface Field extends Pick<PlainInputProps, 'onBlur'> {
  value: string;
  onChangeText: (text: string) => void;
  /** Finds the code in a text that can't be meant for the field: Android has no other sign of a scanner. */
  findCode: (text: string) => string | null;
  /** The old value is back. */
  onPutBack: () => void;
}

/**
 * For a field that is for something else than codes. What a scanner types into it puts the old value back, and goes to
 * the product search of the page.
 */
export function useMisplacedScans({ value, onChangeText, onBlur, findCode, onPutBack }: Field) {
  const field = useRef<TextInput>(null);
  const misplace = useMisplacedCode();
  /** As it was before the latest keys that came without a pause. */
  const typing = useRef({ before: value, at: 0 });
  /** A text with a code in it: it shows until it is whole, and counts for nothing. */
  const [misplaced, setMisplaced] = useState<string | null>(null);

  const [scanned, setScanned] = useState<{ code: string } | null>(null);

  const putBack = (code: string) => {
    onChangeText(typing.current.before);
    typing.current.at = 0;
    setMisplaced(null);
    setScanned({ code });
  };
  // Once the old value is back: the search may change this very one.
  const handOver = useEffectEvent((code: string) => {
    if (field.current?.isFocused()) selectText(field.current, value);
    onPutBack();
    misplace(code);
  });
  useEffect(() => {
    if (scanned) handOver(scanned.code);
  }, [scanned]);

  const putMisplacedBack = () => {
    if (misplaced !== null) putBack(findCode(misplaced) ?? misplaced);
  };
  const endScan = useEffectEvent(putMisplacedBack);
  useEffect(() => {
    if (misplaced === null) return undefined;
    const whole = setTimeout(() => endScan(), PAUSE_MS);
    return () => clearTimeout(whole);
  }, [misplaced]);

  return {
    ref: field,
    value: misplaced ?? value,
    onChangeText: (text: string) => {
      const now = Date.now();
      if (now - typing.current.at > PAUSE_MS) typing.current.before = value;
      typing.current.at = now;
      const hasCode = findCode(text) !== null;
      setMisplaced(hasCode ? text : null);
      onChangeText(hasCode ? typing.current.before : text);
    },
    scans: putBack,
    onBlur: (event) => {
      putMisplacedBack();
      onBlur?.(event);
    },
  } satisfies PlainInputProps;
}
