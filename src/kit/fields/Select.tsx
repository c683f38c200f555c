import ChevronDown from 'lucide-react-native/icons/chevron-down';

import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { FIELD_HEIGHT } from './fieldHeight';
import { useFieldLabel } from './useFieldLabel';

interface SelectProps {
  /** The chosen option as the field shows it, or the empty text for none. */
  value: string;
  /** Shown while nothing is chosen. */
  placeholder?: string;
  /** Opens the picker. */
  onPress: () => void;
  /** Announced before the value. Only needed when there is no `Field` around it, which has a label. */
  label?: string;
  bad?: boolean;
  /** Highlighted, as a filter that is set. */
  active?: boolean;
  compact?: boolean;
  height?: number;
}

export function Select({
  value,
  placeholder = '',
  onPress,
  label,
  bad = false,
  active = false,
  compact = false,
  height = FIELD_HEIGHT,
}: SelectProps) {
  const colors = useThemeColors();
  const name = useFieldLabel(label);
  const shown = value === '' ? placeholder : value;
  const edge = active ? 'color-brand' : 'color-input-border';
  const ink = active ? 'color-brand-strong' : 'color-text';
  const reach = Math.max(0, (44 - height) / 2);
  return (
    <Tappable
      accessibilityLabel={`${name}: ${shown}`}
      hitSlop={{ top: reach, bottom: reach }}
      onPress={onPress}
      style={{
        minHeight: height,
        minWidth: compact ? 92 : undefined,
        flexDirection: 'row',
        alignItems: 'center',
        gap: 6,
        paddingHorizontal: 11,
        borderRadius: 9,
        borderWidth: 1,
        borderColor: colors[bad ? 'color-danger' : edge],
        backgroundColor: colors[active ? 'color-brand-soft' : 'color-input-bg'],
      }}
    >
      <Text size={13.5} color={value === '' ? 'color-text-muted' : ink} numberOfLines={linesOf(2)} style={{ flex: 1 }}>
        {shown}
      </Text>
      <ChevronDown size={15} color={colors['color-text-muted']} />
    </Tappable>
  );
}
