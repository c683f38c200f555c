import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { View } from 'react-native';

import { Figure } from '@/kit/Figure';
import { Pill } from '@/kit/display/Pill';
import { areLettersHuge, linesOf } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { Line } from './Line';

interface ListRowProps {
  tone: 'success' | 'warning' | 'danger';
  title: string;
  sub?: string;
  value?: string;
  pill?: string;
  first: boolean;
  onPress?: () => void;
}

/** Something that happened, and what it came to. */
export function ListRow({ tone, title, sub = '', value, pill = '', first, onPress }: ListRowProps) {
  const colors = useThemeColors();
  const below = areLettersHuge();
  const figures = value !== undefined && (
    <View style={{ alignItems: below ? 'flex-start' : 'flex-end', gap: 3 }}>
      <Figure size={13} weight="semibold">
        {value}
      </Figure>
      {pill !== '' && (
        <View>
          <Pill label={pill} tone={tone} />
        </View>
      )}
    </View>
  );
  return (
    <Line first={first} label={`Open ${title}`} also={[sub, value, pill]} onPress={onPress}>
      <View style={{ width: 8, height: 8, borderRadius: 4, backgroundColor: colors[`color-${tone}`] }} />
      <View style={{ flex: 1 }}>
        <Text size={13.5} weight="medium" numberOfLines={linesOf(2)}>
          {title}
        </Text>
        {sub !== '' && (
          <Text size={11.5} color="color-text-muted" numberOfLines={linesOf(2)}>
            {sub}
          </Text>
        )}
        {below && figures}
      </View>
      {!below && figures}
      {onPress && <ChevronRight size={16} color={colors['color-text-subtle']} />}
    </Line>
  );
}
