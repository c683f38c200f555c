import { useDeferredValue, useLayoutEffect, useRef, type RefObject } from 'react';

/** The value of a field, behind those that a busy phone may still have there: a button or a scan has changed them since. */
export function useHeldTexts(value: string): RefObject<string[]> {
  const settled = useDeferredValue(value);
  const texts = useRef([value]);
  useLayoutEffect(() => {
    texts.current = settled === value ? [value] : [...texts.current, value];
  }, [settled, value]);
  return texts;
}
