import type { PropsWithChildren, ReactNode } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { useThemeColor } from '@/kit/theme/tokens';

/** The card of a list page: its tools on top, and below them what takes the rest of the page. */
export function ListingCard({ tools, children }: PropsWithChildren<{ tools?: ReactNode }>) {
  const border = useThemeColor('color-border');
  return (
    <Card style={{ flex: 1, margin: 12, overflow: 'hidden' }}>
      {tools !== undefined && (
        <View style={{ gap: 8, padding: 12, borderBottomWidth: 1, borderBottomColor: border }}>{tools}</View>
      )}
      {children}
    </Card>
  );
}
