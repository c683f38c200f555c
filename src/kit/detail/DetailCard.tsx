import type { PropsWithChildren, ReactNode } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { areLettersHuge, wholeWords } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';

interface DetailCardProps extends PropsWithChildren {
  title: string;
  count?: string;
  right?: ReactNode;
}

export function DetailCard({ title, count = '', right, children }: DetailCardProps) {
  const border = useThemeColor('color-border');
  return (
    <Card style={{ overflow: 'hidden' }}>
      <View
        style={{
          minHeight: 44,
          flexDirection: 'row',
          flexWrap: areLettersHuge() ? 'wrap' : 'nowrap',
          alignItems: 'center',
          gap: 8,
          paddingVertical: 4,
          paddingHorizontal: 14,
          borderBottomWidth: 1,
          borderBottomColor: border,
        }}
      >
        <Text
          size={11.5}
          weight="semibold"
          color="color-brand-strong"
          accessibilityRole="header"
          style={{ flexShrink: 1, letterSpacing: 0.8, textTransform: 'uppercase' }}
        >
          {title}
        </Text>
        <Text size={11} color="color-text-subtle" style={{ flex: 1, minWidth: wholeWords(count, 11) }}>
          {count}
        </Text>
        {right}
      </View>
      {children}
    </Card>
  );
}
