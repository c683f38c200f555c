import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { TextInput } from 'react-native';

import { selectText } from '@/platform/selectText';

import type { PlainInputProps } from './PlainInput';
import { useMisplacedCode } from './useMisplacedCode';

/** A scanner keeps typing without a pause, even on a device that is busy with each key. */
const PAUSE_MS = 400;

interface Field extends Pick<PlainInputProps, 'onBlur'> {
  value: string;
  onChangeText: (text: string) => void;
  /** Finds a code inside a text that can't be meant for the field. Android gives no other sign of a scanner. */
  findCode: (text: string) => string | null;
  /** The old value has been restored. */
  onPutBack: () => void;
}

/**
 * For fields that don't take codes. What a scanner types into them is undone, and goes to the product search of the
 * page.
 */
export function useMisplacedScans({ value, onChangeText, onBlur, findCode, onPutBack }: Field) {
  const field = useRef<TextInput>(null);
  const misplace = useMisplacedCode();
  /** The text before the latest run of keys that came without a pause. */
  const typing = useRef({ before: value, at: 0 });
  /** The text contains part of a code. It shows until the code is complete, and never counts as a value. */
  const [misplaced, setMisplaced] = useState<string | null>(null);

  const [scanned, setScanned] = useState<{ code: string } | null>(null);

  const putBack = (code: string) => {
    onChangeText(typing.current.before);
    typing.current.at = 0;
    setMisplaced(null);
    setScanned({ code });
  };
  // Only after the old value is back: the search may change this very field.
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
