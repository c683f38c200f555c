import { useDeferredValue, useLayoutEffect, useMemo, useRef, type RefObject } from 'react';

/**
 * The value of a field, behind those that a busy phone may still have there: a button or a scan has changed them since.
 * Call the function with what somebody types: whatever the phone had before is gone then.
 */
export function useHeldTexts(value: string): [RefObject<string[]>, (typed: string) => void] {
  // The same value may come back before the phone has shown any other.
  const latest = useMemo(() => ({ value }), [value]);
  const settled = useDeferredValue(latest);
  const texts = useRef([value]);
  useLayoutEffect(() => {
    texts.current = settled === latest ? [latest.value] : [...texts.current, latest.value];
  }, [settled, latest]);
  const noteTyped = (typed: string) => {
    texts.current = [typed];
  };
  return [texts, noteTyped];
}
