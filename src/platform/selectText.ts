import type { TextInput } from 'react-native';

import { noteSelected, noteTapped } from './scannerKeys';

/** What is typed or scanned next takes the place of the text, even if a tap has just set the caret in it. */
export function selectText(field: TextInput | null, text: string, hasCaret = false): void {
  // The tap that brings the focus selects by itself. If the phone was busy, a first digit may be in its place by now.
  const isFocused = field?.isFocused();
  if (isFocused) field?.setSelection(0, text.length);
  noteSelected();
  if (isFocused && hasCaret) noteTapped(text);
}
