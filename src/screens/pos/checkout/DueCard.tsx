import { useState, type ReactNode } from 'react';
import { PixelRatio, View } from 'react-native';

import { Card } from '@/kit/Card';
import { Eyebrow } from '@/kit/Eyebrow';
import { Figure } from '@/kit/Figure';
import { FittingFigure } from '@/kit/FittingFigure';
import { useWideForm } from '@/kit/form/useWideForm';
import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { counted, fmt, peso } from '@/rules/fmt';

import type { CheckoutItem } from './checkoutItems';

interface DueCardProps {
  label: string;
  total: number;
  /** The price level. */
  pricing: string;
  items: readonly CheckoutItem[];
  /** The sums that lead to the total. */
  rows?: ReactNode;
}

/** The amount due and its items. On a phone the items show on request. */
export function DueCard({ label, total, pricing, items, rows }: DueCardProps) {
  const colors = useThemeColors();
  const wide = useWideForm();
  const [open, setOpen] = useState(false);
  const count = counted(items.length, 'item');
  const toggle = open ? 'Hide items' : 'Show items';
  const isLarge = PixelRatio.getFontScale() > 1;
  return (
    <Card style={{ overflow: 'hidden' }}>
      {wide ? (
        <View style={{ gap: 2, padding: 16 }}>
          <Eyebrow color="color-text-muted">{label}</Eyebrow>
          <FittingFigure size={32} weight="bold">
            {peso(total)}
          </FittingFigure>
          <Text size={12.5} color="color-text-muted">
            {`${count} · ${pricing}`}
          </Text>
        </View>
      ) : (
        <Tappable
          accessibilityLabel={`${label} ${fmt.spokenMoney(total)}, ${count}, ${toggle}`}
          aria-expanded={open}
          onPress={() => setOpen(!open)}
          style={{
            minHeight: 60,
            flexDirection: isLarge ? 'column' : 'row',
            alignItems: isLarge ? 'stretch' : 'center',
            columnGap: 12,
            paddingVertical: 8,
            paddingHorizontal: 14,
          }}
        >
          <View style={{ gap: 2 }}>
            <Eyebrow color="color-text-muted">{label}</Eyebrow>
            <Text size={12.5} color="color-text-muted">
              {`${count} · `}
              <Text size={12.5} weight="semibold" color="color-brand">
                {toggle}
              </Text>
            </Text>
          </View>
          <View style={!isLarge && { flex: 1 }}>
            <FittingFigure size={26} weight="bold" style={{ textAlign: 'right' }}>
              {peso(total)}
            </FittingFigure>
          </View>
        </Tappable>
      )}
      {(wide || open) && items.map((item, index) => <ItemLine key={index} item={item} />)}
      {rows && (
        <View
          style={{
            gap: 6,
            paddingVertical: 10,
            paddingHorizontal: 14,
            borderTopWidth: 1,
            borderTopColor: colors['color-divider'],
            backgroundColor: colors['color-surface-raised'],
          }}
        >
          {rows}
        </View>
      )}
    </Card>
  );
}

function ItemLine({ item: { name, qty, line } }: { item: CheckoutItem }) {
  const colors = useThemeColors();
  return (
    <View
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: 12,
        paddingVertical: 8,
        paddingHorizontal: 14,
        borderTopWidth: 1,
        borderTopColor: colors['color-divider'],
      }}
    >
      <View style={{ flex: 1 }}>
        <Text size={13.5} weight="medium" numberOfLines={linesOf(2)}>
          {name}
        </Text>
        <Figure size={12} color="color-text-muted" style={{ flexShrink: 1 }}>
          {qty}
        </Figure>
      </View>
      <Figure size={13} weight="semibold">
        {peso(line)}
      </Figure>
    </View>
  );
}
