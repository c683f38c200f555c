import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { Reachable } from '@/kit/Reachable';
import { Text } from '@/kit/Text';

interface SectionProps extends PropsWithChildren {
  title: string;
  sub?: string;
  /** Faded, and closed to touches and keys. */
  dim?: boolean;
}

/** A card of settings. */
export function Section({ title, sub = '', dim = false, children }: SectionProps) {
  return (
    <Reachable reachable={!dim}>
      <Card style={[{ gap: 14, padding: 16 }, dim && { opacity: 0.45 }]}>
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
    </Reachable>
  );
}
