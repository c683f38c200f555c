import type { PropsWithChildren, ReactNode } from 'react';
import { View, type DimensionValue } from 'react-native';

import { Card as Surface } from '@/kit/charts/Card';
import { CardHead } from '@/kit/charts/CardHead';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';

interface CardProps extends PropsWithChildren {
  title: string;
  right?: ReactNode;
  action?: { label: string; onPress: () => void };
  /** How the cards of a row share what is left of its width. */
  share?: number;
  /** The width below which a card goes to the next row. */
  basis?: DimensionValue;
}

/** A titled panel in a row that wraps. */
export function Card({ title, right, action, share = 1, basis = 280, children }: CardProps) {
  return (
    <View style={{ flexGrow: share, flexShrink: 1, flexBasis: basis, minWidth: 0 }}>
      <Surface fill gap={12}>
        <CardHead>
          <Text size={15} weight="semibold" accessibilityRole="header" style={{ flexShrink: 1 }}>
            {title}
          </Text>
          <View style={{ flexDirection: 'row', alignItems: 'center', gap: 10, marginLeft: 'auto' }}>
            {right}
            {action && (
              <Tappable accessibilityLabel={`${title}: ${action.label}`} hitSlop={13} onPress={action.onPress}>
                <Text size={12.5} weight="semibold" color="color-brand">
                  {action.label}
                </Text>
              </Tappable>
            )}
          </View>
        </CardHead>
        {children}
      </Surface>
    </View>
  );
}
