import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import type { ChangeLine, RightsLine } from './permissionWords';

/** What a role gains, loses or has, module by module. */
export function RightsLines({ lines }: { lines: readonly (RightsLine | ChangeLine)[] }) {
  const colors = useThemeColors();
  return (
    <View style={{ gap: 8 }}>
      {lines.map((line) => (
        <View key={line.key} style={{ flexDirection: 'row', gap: 8 }}>
          {'sign' in line && (
            <View
              role="img"
              accessibilityLabel={line.sign === '+' ? 'Added' : 'Removed'}
              style={{
                minWidth: 20,
                alignSelf: 'flex-start',
                alignItems: 'center',
                borderRadius: 5,
                backgroundColor: colors[line.sign === '+' ? 'color-success-soft' : 'color-danger-soft'],
              }}
            >
              <Text weight="bold" color={line.sign === '+' ? 'color-success' : 'color-danger'}>
                {line.sign}
              </Text>
            </View>
          )}
          <Text size={13} style={{ flex: 1 }}>
            <Text size={13} weight="bold">
              {line.mod}
            </Text>
            {` ${line.text}`}
          </Text>
        </View>
      ))}
    </View>
  );
}
