import { View } from 'react-native';

import { useThemeColor } from '@/kit/theme/tokens';

interface StackBarProps {
  parts: readonly { v: number; c: string }[];
  height?: number;
  /** What a screen reader says about it. */
  label?: string;
}

/** Amounts side by side, each as long as its share. */
export function StackBar({ parts, height = 6, label = 'Aging breakdown' }: StackBarProps) {
  const track = useThemeColor('color-surface-muted');
  return (
    <View
      role="img"
      accessibilityLabel={label}
      style={{
        height,
        flexDirection: 'row',
        gap: 2,
        borderRadius: height / 2,
        overflow: 'hidden',
        backgroundColor: track,
      }}
    >
      {parts.map(({ v, c }, index) => v > 0 && <View key={index} style={{ flex: v, backgroundColor: c }} />)}
    </View>
  );
}
