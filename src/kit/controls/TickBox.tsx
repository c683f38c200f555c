import Check from 'lucide-react-native/icons/check';
import { View } from 'react-native';

import { useThemeColors } from '@/kit/theme/tokens';

/** Shows whether one of several options is chosen. The row around it takes the taps. */
export function TickBox({ on, size = 16 }: { on: boolean; size?: number }) {
  const colors = useThemeColors();
  return (
    <View
      style={{
        width: size,
        height: size,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: size / 4,
        borderWidth: 1.5,
        borderColor: colors[on ? 'color-brand' : 'color-input-border'],
        backgroundColor: colors[on ? 'color-brand' : 'color-input-bg'],
      }}
    >
      {on && <Check size={size - 6} strokeWidth={3} color={colors['color-brand-contrast']} />}
    </View>
  );
}
