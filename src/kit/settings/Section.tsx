import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { Text } from '@/kit/Text';

interface SectionProps extends PropsWithChildren {
  title: string;
  sub?: string;
  /** Faded and closed to touches. */
  dim?: boolean;
}

/** A card of settings. */
export function Section({ title, sub = '', dim = false, children }: SectionProps) {
  return (
    <Card pointerEvents={dim ? 'none' : 'auto'} style={[{ gap: 14, padding: 16 }, dim && { opacity: 0.45 }]}>
      <View>
        <Text weight="bold" accessibilityRole="header">
          {title}
        </Text>
        {sub !== '' && (
          <Text size={12} color="color-text-muted">
            {sub}
          </Text>
        )}
      </View>
      {children}
    </Card>
  );
}
