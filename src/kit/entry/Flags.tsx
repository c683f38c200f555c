import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

export interface LineFlag {
  text: string;
  tone: 'warn' | 'danger';
}

/** What to look at again in a line. */
export function Flags({ flags }: { flags: readonly LineFlag[] }) {
  const colors = useThemeColors();
  return flags.map(({ text, tone }) => {
    const ink = tone === 'danger' ? 'color-danger' : 'color-warning';
    return (
      <View key={text} style={{ flexDirection: 'row', alignItems: 'center', gap: 5 }}>
        <View style={{ width: 6, height: 6, borderRadius: 3, backgroundColor: colors[ink] }} />
        <Text size={11.5} weight="medium" color={ink} style={{ flexShrink: 1 }}>
          {text}
        </Text>
      </View>
    );
  });
}
