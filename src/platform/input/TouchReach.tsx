import type { Insets } from 'react-native';

/** Android enlarges touch areas by the property `hitSlop`. */
export function TouchReach(_props: { slop: Insets }) {
  return null;
}
