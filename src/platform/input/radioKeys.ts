import type { View } from 'react-native';

/** Android moves through controls by itself. */
export function watchRadioKeys(_group: View | null): () => void {
  return () => {};
}
