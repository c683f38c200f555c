import { View } from 'react-native';

import { linesOf } from '@/kit/letters';
import { FittingFigure } from '@/kit/FittingFigure';
import { Text } from '@/kit/Text';
import { useInk } from '@/kit/theme/ink';
import { useThemeColors } from '@/kit/theme/tokens';

type StatTone = 'default' | 'ok' | 'low' | 'out' | 'orange';

interface StatTileProps {
  label: string;
  value: string;
  tone?: StatTone;
  /** Two to a row, in a container that wraps. */
  grid?: boolean;
}

export function StatTile({ label, value, tone = 'default', grid = false }: StatTileProps) {
  const colors = useThemeColors();
  const ink = useInk(
    {
      default: colors['color-text'],
      ok: colors['color-success'],
      low: colors['color-warning'],
      out: colors['color-danger'],
      orange: '#f97316',
    }[tone],
  );
  return (
    <View
      accessible
      style={[
        {
          paddingVertical: 8,
          paddingHorizontal: 10,
          borderRadius: 10,
          borderWidth: 1,
          borderColor: colors['color-border'],
          backgroundColor: colors['color-surface'],
        },
        grid ? { width: '47%', flexGrow: 1 } : { flex: 1 },
      ]}
    >
      <Text
        size={9.5}
        weight="medium"
        color="color-text-subtle"
        numberOfLines={linesOf(1)}
        maxFontSizeMultiplier={1.3}
        style={{ letterSpacing: 0.4, textTransform: 'uppercase' }}
      >
        {label}
      </Text>
      <FittingFigure size={16} weight="bold" adjustsFontSizeToFit style={{ lineHeight: 24, color: ink }}>
        {value}
      </FittingFigure>
    </View>
  );
}
