import type { RefObject } from 'react';
import type { GestureResponderEvent, TextInput } from 'react-native';

/** Nobody taps a field and goes on to another one within this time. */
const LATE_MS = 100;

let asking: ReturnType<typeof setTimeout> | undefined;
let moving: (() => void) | undefined;

/**
 * Call this when a field is pressed. Android gives it the focus by itself, but React Native goes on to ask for that. A
 * busy phone does so late, and would take the focus from the field that somebody is typing into by now.
 */
export function trustTap(field: RefObject<TextInput | null>, { nativeEvent }: GestureResponderEvent): void {
  endAsking();
  const input = field.current;
  if (!input || input.isFocused() || performance.now() - nativeEvent.timestamp < LATE_MS) return;
  const resume = () => Reflect.deleteProperty(input, 'focus');
  input.focus = resume;
  queueMicrotask(resume);
  // A finger that has slipped off the field was no tap for Android.
  asking = setTimeout(() => field.current?.focus(), LATE_MS);
}

/** A field got the focus. */
export function endAsking(): void {
  clearTimeout(asking);
  moving = undefined;
}

/**
 * Enter gives the focus to the next field, or closes the keyboard. A busy phone may only be about to tell that somebody
 * has tapped a field since, and types there. A timer would wait for that, too, but also for the next frame, while
 * somebody types on.
 */
export function moveOn(from: TextInput | null, to?: TextInput): void {
  endAsking();
  const move = () => {
    if (moving !== move || !from?.isFocused()) return;
    if (to) to.focus();
    else from.blur();
  };
  moving = move;
  requestIdleCallback(move);
}
