import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';

import { HEAD_BAND, useSubtle } from './useSubtle';

/** A small card at the side of a detail page. */
export function RailCard({ title, children }: PropsWithChildren<{ title: string }>) {
  const border = useThemeColor('color-border');
  const band = useSubtle(HEAD_BAND);
  return (
    <Card style={{ overflow: 'hidden' }}>
      <View
        style={{
          paddingVertical: 9,
          paddingHorizontal: 14,
          borderBottomWidth: 1,
          borderBottomColor: border,
          backgroundColor: band,
        }}
      >
        <Text
          size={10}
          weight="bold"
          color="color-text-muted"
          accessibilityRole="header"
          style={{ letterSpacing: 1, textTransform: 'uppercase' }}
        >
          {title}
        </Text>
      </View>
      {children}
    </Card>
  );
}
