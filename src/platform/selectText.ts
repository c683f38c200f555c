import type { TextInput } from 'react-native';

import { noteSelected } from './scannerKeys';

/** What is typed or scanned next takes the place of the text. */
export function selectText(field: TextInput | null, text: string): void {
  field?.setSelection(0, text.length);
  noteSelected();
}
