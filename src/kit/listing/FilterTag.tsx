import X from 'lucide-react-native/icons/x';

import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

export interface FilterTagProps {
  /** Unique within the line of tags. */
  label: string;
  onClear: () => void;
}

/** An active filter. A press removes it. */
export function FilterTag({ label, onClear }: FilterTagProps) {
  const colors = useThemeColors();
  return (
    <Tappable
      accessibilityLabel={`Remove filter ${label}`}
      hitSlop={{ top: 9, bottom: 9, left: 3, right: 3 }}
      onPress={onClear}
      style={{
        minHeight: 26,
        maxWidth: '100%',
        flexDirection: 'row',
        alignItems: 'center',
        gap: 5,
        paddingHorizontal: 10,
        borderRadius: 13,
        borderWidth: 1,
        borderColor: colors['color-brand'],
        backgroundColor: colors['color-brand-soft'],
      }}
    >
      <Text size={11.5} weight="medium" color="color-brand-strong" numberOfLines={linesOf(1)} style={{ flexShrink: 1 }}>
        {label}
      </Text>
      <X size={12} color={colors['color-brand-strong']} />
    </Tappable>
  );
}
