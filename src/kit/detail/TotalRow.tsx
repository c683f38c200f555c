import { View } from 'react-native';

import { Figure } from '@/kit/Figure';
import { wordWidth } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';

interface TotalRowProps {
  l: string;
  v: string;
  tone?: 'color-success' | 'color-info' | 'color-danger';
  big?: boolean;
}

export function TotalRow({ l, v, tone, big = false }: TotalRowProps) {
  const divider = useThemeColor('color-divider');
  return (
    <View
      accessible
      style={{
        minHeight: 38,
        flexDirection: 'row',
        flexWrap: 'wrap',
        alignItems: 'center',
        alignContent: 'center',
        justifyContent: 'flex-end',
        gap: 10,
        paddingVertical: 4,
        paddingHorizontal: 14,
        borderBottomWidth: 1,
        borderBottomColor: divider,
      }}
    >
      <Text size={12} color="color-text-muted" style={{ flex: 1, minWidth: wordWidth(l, 12) }}>
        {l}
      </Text>
      <Figure size={big ? 15 : 13} weight="bold" color={tone}>
        {v}
      </Figure>
    </View>
  );
}
