import { View } from 'react-native';

import { Text } from '@/kit/Text';

import { NumberInput, type NumberInputProps } from './NumberInput';

interface PercentProps extends Pick<NumberInputProps, 'undo'> {
  /** As it was typed, without the sign. */
  value: string;
  onChangeText: (text: string) => void;
  accessibilityLabel: string;
}

/** Some phones' keyboards have a comma instead of a point. */
const withPoint = (text: string) => text.replace(',', '.');

export function Percent(props: PercentProps) {
  return (
    <View style={{ justifyContent: 'center' }}>
      <NumberInput {...props} mono shape={withPoint} style={{ paddingRight: 24, textAlign: 'right' }} />
      {/* A text of its own would still take touches on Android. */}
      <View aria-hidden style={{ position: 'absolute', right: 10, pointerEvents: 'none' }}>
        <Text size={12} color="color-text-subtle">
          %
        </Text>
      </View>
    </View>
  );
}
