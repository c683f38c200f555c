import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import type { ChartChip } from './chartModels';

export function ChipButton({ chip: { label, on, onPress } }: { chip: ChartChip }) {
  const colors = useThemeColors();
  return (
    <Tappable
      repeats
      chosen={on}
      onPress={onPress}
      style={{
        minHeight: 44,
        justifyContent: 'center',
        paddingHorizontal: 16,
        borderRadius: 999,
        borderWidth: 1,
        borderColor: colors[on ? 'color-brand' : 'color-border'],
        backgroundColor: colors[on ? 'color-brand-soft' : 'color-surface'],
      }}
    >
      <Text size={13} weight="semibold" color={on ? 'color-brand' : 'color-text-muted'} numberOfLines={1}>
        {label}
      </Text>
    </Tappable>
  );
}
