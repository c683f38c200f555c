import { useDeferredValue, useLayoutEffect, useRef, type RefObject } from 'react';

/**
 * The value of a field, behind those that a busy phone may still have there: a button or a scan has changed them since.
 * Call the function with what somebody types: whatever the phone had before is gone then.
 */
export function useHeldTexts(value: string): [RefObject<string[]>, (typed: string) => void] {
  const settled = useDeferredValue(value);
  const texts = useRef([value]);
  useLayoutEffect(() => {
    texts.current = settled === value ? [value] : [...texts.current, value];
  }, [settled, value]);
  const noteTyped = (typed: string) => {
    texts.current = [typed];
  };
  return [texts, noteTyped];
}
