import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';

export function Section({ title = '', children }: PropsWithChildren<{ title?: string }>) {
  const border = useThemeColor('color-border');
  return (
    <View style={{ gap: 10, padding: 12, borderRadius: 10, borderWidth: 1, borderColor: border }}>
      {title !== '' && (
        <Text size={11} weight="semibold" color="color-text-muted" style={{ textTransform: 'uppercase' }}>
          {title}
        </Text>
      )}
      {children}
    </View>
  );
}
