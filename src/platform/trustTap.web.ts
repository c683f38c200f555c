import type { TextInput } from 'react-native';

/** A browser gives a field the focus once, and is never late. */
export function trustTap(): void {}

export function endAsking(): void {}

/** Enter gives the focus to the next field, or ends it. */
export function moveOn(from: TextInput | null, to?: TextInput): void {
  if (to) to.focus();
  else from?.blur();
}
