import { View } from 'react-native';

import { Text } from '@/kit/Text';

import type { ChangeLine, RightsLine } from './permissionWords';

/** What a role gains, loses or has, module by module. */
export function RightsLines({ lines }: { lines: readonly (RightsLine | ChangeLine)[] }) {
  return (
    <View style={{ gap: 8 }}>
      {lines.map((line) => (
        <View key={line.key} style={{ flexDirection: 'row', gap: 8 }}>
          {'sign' in line && (
            <View role="img" accessibilityLabel={line.sign === '+' ? 'Added' : 'Removed'}>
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
