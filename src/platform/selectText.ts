import type { TextInput } from 'react-native';

import { noteSelected } from './scannerKeys';

/** What is typed or scanned next takes the place of the text. */
export function selectText(field: TextInput | null, text: string): void {
  // The tap that brings the focus selects by itself. If the phone was busy, a first digit may be in its place by now.
  if (field?.isFocused()) field.setSelection(0, text.length);
  noteSelected();
}
