import { useEffectEvent, useLayoutEffect, useState } from 'react';

const unfinished = new Set<() => void>();

/**
 * For a field that takes over what was typed once it is left. On a phone it keeps the focus when a button is pressed,
 * and the button asks for it.
 */
export function useFinish(isTyping: boolean, finish: () => void): void {
  const finishNow = useEffectEvent(finish);
  useLayoutEffect(() => {
    if (!isTyping) return undefined;
    const end = () => finishNow();
    unfinished.add(end);
    return () => {
      unfinished.delete(end);
    };
  }, [isTyping]);
}

let presses = 0;

/** How often a button was pressed. On a phone, that leaves a field as well, but the focus stays. */
export function countPresses(): number {
  return presses;
}

/** The press of a button, which counts with what stands in the fields, if that leaves anything to press. */
export function usePressAfterTyping<Event extends object>(
  onPress: ((event: Event) => void) | null | undefined,
  blocked: boolean,
): (event: Event) => void {
  const [pressed, setPressed] = useState<Event | null>(null);
  const press = useEffectEvent((event: Event) => {
    if (!blocked) onPress?.(event);
  });
  useLayoutEffect(() => {
    if (pressed) press(pressed);
  }, [pressed]);
  return (event) => {
    presses += 1;
    if (unfinished.size === 0) {
      onPress?.(event);
      return;
    }
    for (const finish of unfinished) finish();
    setPressed(event);
  };
}
