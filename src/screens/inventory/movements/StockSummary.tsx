import { View } from 'react-native';

import type { MovementSummary } from '@/client/inventory/movements';
import type { ProductModel } from '@/client/products/products';
import { Card } from '@/kit/Card';
import { Chip } from '@/kit/controls/Chip';
import { StatTile } from '@/kit/detail/StatTile';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { Eyebrow } from '@/kit/Eyebrow';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { TONE_TOKENS } from '@/kit/theme/tones';
import { fmt } from '@/rules/fmt';

import { movementStyle } from './movementTexts';

interface StockSummaryProps {
  product: ProductModel;
  /** Null until the movements are known. */
  summary: MovementSummary | null;
  /** Other pages contain more movements. */
  ofPage: boolean;
  /** The movement type that the list is filtered by. */
  type: string;
  onType: (type: string) => void;
}

/** How much of a product came in and went out, in total and by type. */
export function StockSummary({ product, summary, ofPage, type, onType }: StockSummaryProps) {
  const colors = useThemeColors();
  const { name } = product;
  return (
    <Card style={{ gap: 12, padding: 14 }}>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
        <InitialsBadge name={name.charAt(0)} size={44} radius={10} />
        <View style={{ flex: 1, gap: 2 }}>
          <Text size={16} weight="bold">
            {name}
          </Text>
          <Text size={12} color="color-text-muted">
            {codeLine(product)}
          </Text>
        </View>
      </View>
      <View style={{ gap: 6 }}>
        {ofPage && (
          <Text size={11.5} weight="semibold" color="color-text-muted">
            This page
          </Text>
        )}
        <View style={{ flexDirection: 'row', gap: 8 }}>
          <StatTile label="In" value={summary ? `+${fmt.qty(summary.in)}` : '—'} tone="ok" />
          <StatTile label="Out" value={summary ? `-${fmt.qty(summary.out)}` : '—'} tone="out" />
          <StatTile
            label="Net"
            value={summary ? fmt.signedQty(summary.net) : '—'}
            tone={summary && summary.net < 0 ? 'out' : 'default'}
          />
        </View>
      </View>
      <View style={{ gap: 8 }}>
        <Eyebrow>BY TYPE</Eyebrow>
        {summary?.byType.length === 0 && (
          <Text size={12.5} color="color-text-muted">
            No movements
          </Text>
        )}
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8 }}>
          {summary?.byType.map((group) => (
            <Chip
              key={group.type}
              dot
              label={group.label}
              count={fmt.signedQty(group.net)}
              accessibilityLabel={`${group.label}, net ${fmt.signedQty(group.net)}`}
              tint={colors[TONE_TOKENS[movementStyle(group.type).tone].fg]}
              selected={group.type === type}
              onPress={() => onType(group.type === type ? '' : group.type)}
            />
          ))}
        </View>
      </View>
    </Card>
  );
}

function codeLine({ barcode, sku }: ProductModel): string {
  if (barcode) return `Barcode ${barcode}`;
  return sku ? `SKU # ${sku}` : 'No barcode or SKU';
}
