import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { View } from 'react-native';

/** A scanner types on without a pause. */
const PAUSE_MS = 300;
/** Fewer keys are an amount that somebody typed. */
const SHORTEST_CODE = 6;

/**
 * Hands over the codes that a scanner types into the view's fields, which are for something else, together with what
 * `look` saw before the first key. A field takes its Enter only where `take` answers that the code means nothing.
 */
export function useMisplacedScans<T>(
  view: RefObject<View | null>,
  look: () => T,
  take: (code: string, before: T) => boolean,
): void {
  const seen = useEffectEvent(look);
  const taken = useEffectEvent(take);
  useEffect(() => {
    let scan = { code: '', before: seen(), at: 0 };
    const readKey = (event: KeyboardEvent) => {
      const { key, target, timeStamp: at } = event;
      const place: unknown = view.current;
      if (!(target instanceof HTMLInputElement && place instanceof HTMLElement && place.contains(target))) return;
      const goesOn = at - scan.at < PAUSE_MS;
      if (key.length === 1) {
        scan = goesOn ? { ...scan, code: scan.code + key, at } : { code: key, before: seen(), at };
      } else if (key === 'Enter') {
        const { code, before } = scan;
        scan = { ...scan, at: 0 };
        if (!goesOn || code.length < SHORTEST_CODE || !taken(code, before)) return;
        event.preventDefault();
        event.stopPropagation();
      }
    };
    document.addEventListener('keydown', readKey, true);
    return () => document.removeEventListener('keydown', readKey, true);
  }, [view]);
}
