import type { RefObject } from 'react';
import type { GestureResponderEvent, TextInput } from 'react-native';

/** Nobody taps a field and goes on to another one within this time. */
const LATE_MS = 100;

let asking: ReturnType<typeof setTimeout> | undefined;
let leftAt = -Infinity;

/**
 * Call this when a field is pressed. Android gives it the focus by itself, but React Native goes on to ask for that. A
 * busy phone does so late, and would take the focus from the field that somebody is typing into by now.
 */
export function trustTap(field: RefObject<TextInput | null>, { nativeEvent }: GestureResponderEvent): void {
  clearTimeout(asking);
  const input = field.current;
  const { timestamp } = nativeEvent;
  if (!input || input.isFocused() || timestamp < leftAt || performance.now() - timestamp < LATE_MS) return;
  const resume = () => Reflect.deleteProperty(input, 'focus');
  input.focus = resume;
  queueMicrotask(resume);
  // A finger that has slipped off the field was no tap for Android.
  asking = setTimeout(() => field.current?.focus(), LATE_MS);
}

/** Enter was heard. It moves the focus or closes the keyboard, also for a field that was tapped before that. */
export function noteLeaving(): void {
  leftAt = performance.now();
}

/** A field got the focus. */
export function endAsking(): void {
  clearTimeout(asking);
}
