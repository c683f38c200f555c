import { View } from 'react-native';

import { FittingFigure } from '@/kit/FittingFigure';
import { Card } from '@/kit/Card';
import { IconTile } from '@/kit/display/IconTile';
import type { IconType } from '@/kit/IconType';
import { filling, wordWidth } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import type { Tone } from '@/kit/theme/tones';

interface KpiProps {
  label: string;
  value: string;
  icon: IconType;
  tone: Tone;
  trend?: { text: string; up: boolean };
  sub: string;
  danger?: boolean;
  onPress?: () => void;
}

/** One figure of the period. */
export function Kpi({ label, value, icon, tone, trend, sub, danger = false, onPress }: KpiProps) {
  const tile = (
    <Card accessible={!onPress} style={{ flexGrow: 1, gap: 4, padding: 12 }}>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 }}>
        <Text size={11.5} weight="medium" color="color-text-muted" style={filling(wordWidth(label, 11.5))}>
          {label}
        </Text>
        <IconTile icon={icon} tone={tone} size={28} radius={8} />
      </View>
      <FittingFigure size={21} weight="bold" color={danger ? 'color-danger' : 'color-text'}>
        {value}
      </FittingFigure>
      <Text size={11.5} color="color-text-muted">
        {trend && (
          <Text size={11.5} weight="semibold" color={trend.up ? 'color-success' : 'color-danger'}>
            {`${trend.text}  `}
          </Text>
        )}
        {sub}
      </Text>
    </Card>
  );
  if (!onPress) return tile;
  return (
    <Tappable accessibilityLabel={`${label}: ${value}. ${sub}`} onPress={onPress} style={{ flexGrow: 1 }}>
      {tile}
    </Tappable>
  );
}
