import { View } from 'react-native';

import { Figure } from '@/kit/Figure';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';

interface KvRow {
  /** Unique within the list. */
  k: string;
  v: string;
  mono?: boolean;
}

export function KvRows({ rows }: { rows: readonly KvRow[] }) {
  const divider = useThemeColor('color-divider');
  return (
    <View>
      {rows.map(({ k, v, mono = false }, index) => {
        const Value = mono ? Figure : Text;
        return (
          <View
            key={k}
            accessible
            style={{
              flexDirection: 'row',
              alignItems: 'baseline',
              justifyContent: 'space-between',
              gap: 16,
              paddingVertical: 9,
              borderTopWidth: index === 0 ? 0 : 1,
              borderTopColor: divider,
            }}
          >
            <Text size={13} color="color-text-muted">
              {k}
            </Text>
            <Value size={13} weight="semibold" style={{ flexShrink: 1, textAlign: 'right' }}>
              {v === '' ? '—' : v}
            </Value>
          </View>
        );
      })}
    </View>
  );
}
