import ChevronDown from 'lucide-react-native/icons/chevron-down';

import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

interface SelectProps {
  /** What shows in the field. */
  value: string;
  /** Opens the picker. */
  onPress: () => void;
  /** Announced before the value. */
  label: string;
  bad?: boolean;
  compact?: boolean;
  height?: number;
}

export function Select({
  value,
  onPress,
  label,
  bad = false,
  compact = false,
  height = compact ? 34 : 38,
}: SelectProps) {
  const colors = useThemeColors();
  const reach = Math.max(0, (44 - height) / 2);
  return (
    <Tappable
      accessibilityLabel={`${label}: ${value}`}
      hitSlop={{ top: reach, bottom: reach }}
      onPress={onPress}
      style={{
        height,
        minWidth: compact ? 92 : undefined,
        flexDirection: 'row',
        alignItems: 'center',
        gap: 6,
        paddingHorizontal: 11,
        borderRadius: 9,
        borderWidth: 1,
        borderColor: colors[bad ? 'color-danger' : 'color-input-border'],
        backgroundColor: colors['color-input-bg'],
      }}
    >
      <Text size={13.5} numberOfLines={1} style={{ flex: 1 }}>
        {value}
      </Text>
      <ChevronDown size={15} color={colors['color-text-muted']} />
    </Tappable>
  );
}
