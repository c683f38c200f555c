import type { TextInput } from 'react-native';

export function selectText(field: TextInput | null): void {
  if (field instanceof HTMLInputElement) field.select();
}

/** A browser is never late. */
export function noteMove(_field: TextInput | null, _hasFocus: boolean): void {}
