import Check from 'lucide-react-native/icons/check';
import type { ComponentProps, Ref } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { FittingFigure } from '@/kit/FittingFigure';
import { PRIMARY_FILL } from '@/kit/controls/Button';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { fmt, peso } from '@/rules/fmt';

import { SumRow } from './SumRow';

interface DoneBodyProps {
  /** The whole result in words, for a screen reader. */
  said?: Ref<View>;
  title: string;
  sub: string;
  /** The change that the customer gets back. */
  change?: number;
  rows: readonly ComponentProps<typeof SumRow>[];
}

/** A recorded sale, readable at arm's length: the change stands out. */
export function DoneBody({ said, title, sub, change = 0, rows }: DoneBodyProps) {
  const colors = useThemeColors();
  return (
    <View style={{ alignItems: 'center', gap: 18 }}>
      <View
        style={{
          width: 64,
          height: 64,
          alignItems: 'center',
          justifyContent: 'center',
          borderRadius: 32,
          backgroundColor: colors['color-success-soft'],
        }}
      >
        <Check size={32} color={colors['color-success']} />
      </View>
      <View
        ref={said}
        accessible
        role="status"
        tabIndex={-1}
        accessibilityLiveRegion="polite"
        accessibilityLabel={[title, sub, change > 0 && `Change due ${fmt.spokenMoney(change)}`]
          .filter(Boolean)
          .join(', ')}
        style={{ alignItems: 'center', gap: 2 }}
      >
        <Text size={22} weight="bold">
          {title}
        </Text>
        <Text size={13} color="color-text-muted" style={{ textAlign: 'center' }}>
          {sub}
        </Text>
      </View>
      {change > 0 && (
        <View
          accessible
          style={{
            width: '100%',
            maxWidth: 380,
            alignItems: 'center',
            gap: 2,
            padding: 16,
            borderRadius: 14,
            backgroundColor: PRIMARY_FILL,
          }}
        >
          <Text size={12} weight="bold" color="color-brand-contrast" style={{ letterSpacing: 0.8 }}>
            CHANGE DUE
          </Text>
          <FittingFigure
            size={40}
            weight="bold"
            color="color-brand-contrast"
            style={{ alignSelf: 'stretch', textAlign: 'center' }}
          >
            {peso(change)}
          </FittingFigure>
        </View>
      )}
      {rows.length > 0 && (
        <Card style={{ width: '100%', maxWidth: 380, gap: 10, padding: 16 }}>
          {rows.map((row, index) => (
            <SumRow key={index} {...row} />
          ))}
        </Card>
      )}
    </View>
  );
}
