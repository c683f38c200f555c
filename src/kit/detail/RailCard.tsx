import type { PropsWithChildren, ReactNode } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { HEAD_BAND, useSubtle } from './useSubtle';

interface RailCardProps extends PropsWithChildren {
  title: string;
  /** Before the title. */
  icon?: ReactNode;
  /** Shown at the other end of the title's line, which is then high enough for a button. */
  aside?: ReactNode;
  /** Marks content that needs attention. */
  warning?: boolean;
}

/** A small card at the side of a page. */
export function RailCard({ title, icon, aside, warning = false, children }: RailCardProps) {
  const colors = useThemeColors();
  const border = colors[warning ? 'color-warning' : 'color-border'];
  const band = useSubtle(HEAD_BAND);
  const tint = colors['color-warning-soft'];
  return (
    <Card style={{ overflow: 'hidden', borderColor: border }}>
      <View
        style={{
          flexDirection: 'row',
          alignItems: 'center',
          gap: 6,
          minHeight: aside === undefined ? undefined : 44,
          paddingVertical: 9,
          paddingHorizontal: 14,
          borderBottomWidth: 1,
          borderBottomColor: border,
          backgroundColor: warning ? tint : band,
        }}
      >
        {icon}
        <Text
          size={10}
          weight="bold"
          color="color-text-muted"
          accessibilityRole="header"
          style={{ flex: 1, letterSpacing: 1, textTransform: 'uppercase' }}
        >
          {title}
        </Text>
        {aside}
      </View>
      <View style={warning && { backgroundColor: tint }}>{children}</View>
    </Card>
  );
}
