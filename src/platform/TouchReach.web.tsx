import { View, type Insets } from 'react-native';

/** Inside something pressable: lets it take touches beyond its edges, where the browser knows no `hitSlop`. */
export function TouchReach({ slop: { top = 0, right = 0, bottom = 0, left = 0 } }: { slop: Insets }) {
  return <View style={{ position: 'absolute', top: -top, right: -right, bottom: -bottom, left: -left }} />;
}
