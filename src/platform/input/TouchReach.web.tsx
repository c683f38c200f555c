import { View, type Insets } from 'react-native';

/** Makes a pressable component accept touches beyond its edges, because browsers don't know `hitSlop`. */
export function TouchReach({ slop: { top = 0, right = 0, bottom = 0, left = 0 } }: { slop: Insets }) {
  return <View style={{ position: 'absolute', top: -top, right: -right, bottom: -bottom, left: -left }} />;
}
