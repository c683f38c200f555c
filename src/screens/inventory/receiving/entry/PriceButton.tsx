import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { View } from 'react-native';

import { baseUnitCost, type ReceiptLine } from '@/client/inventory/ReceiptLine';
import { isNewPrice, priceRows, typedPrice } from '@/client/inventory/receiptPrices';
import type { PriceLevel } from '@/client/products/priceLevels';
import { Cap } from '@/kit/entry/Cap';
import { linesOf, wholeWords } from '@/kit/letters';
import { Figure } from '@/kit/Figure';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { peso } from '@/rules/fmt';

import { stockUnit } from './lineUnits';
import { marginOf } from './margins';

interface PriceButtonProps {
  line: ReceiptLine;
  levels: readonly PriceLevel[];
  /** Small, for the row of a table. */
  pill?: boolean;
  onPress: () => void;
}

/** Shows what the product sells for, and opens its prices. */
export function PriceButton({ line, levels, pill = false, onPress }: PriceButtonProps) {
  const colors = useThemeColors();
  const rows = priceRows(line, levels);
  const [base] = rows;
  const price = typedPrice(base?.val ?? '');
  const staged = line.price !== null;
  /** False where only other levels get new prices. */
  const isNew = base !== undefined && isNewPrice(base);
  const tiers = rows.length > 1 ? `${rows.length} tiers` : '';
  const shown = price === null ? '—' : peso(price);
  const look = {
    borderWidth: 1,
    borderColor: colors[staged ? 'color-brand' : 'color-border-strong'],
    backgroundColor: colors[staged ? 'color-brand-soft' : 'color-surface-raised'],
  };

  if (pill) {
    return (
      <Tappable
        accessibilityLabel="Edit selling prices"
        hitSlop={{ top: 8, bottom: 8 }}
        onPress={onPress}
        style={{
          ...look,
          minHeight: 26,
          maxWidth: '100%',
          flexDirection: 'row',
          alignItems: 'center',
          gap: 5,
          paddingHorizontal: 8,
          borderRadius: 13,
        }}
      >
        {staged && <View style={{ width: 6, height: 6, borderRadius: 3, backgroundColor: colors['color-brand'] }} />}
        <Text
          size={11}
          weight="semibold"
          color={staged ? 'color-brand-strong' : 'color-text-muted'}
          numberOfLines={linesOf(2)}
          style={{ flexShrink: 1 }}
        >
          {[shown, tiers].filter(Boolean).join(' · ')}
        </Text>
      </Tappable>
    );
  }

  const current = base?.cur ?? null;
  const margin = marginOf(price, baseUnitCost(line));
  return (
    <Tappable
      accessibilityLabel="Edit selling prices"
      onPress={onPress}
      style={{
        ...look,
        minHeight: 52,
        flexDirection: 'row',
        flexWrap: 'wrap',
        alignItems: 'center',
        justifyContent: 'flex-end',
        gap: 8,
        paddingHorizontal: 12,
        paddingVertical: 8,
        borderRadius: 10,
      }}
    >
      <View style={{ flex: 1, minWidth: wholeWords(shown, 14), gap: 2 }}>
        <Cap>{isNew ? 'NEW SELLING PRICE · ON CONFIRM' : `SELLING PRICE / ${stockUnit(line).toUpperCase()}`}</Cap>
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 8 }}>
          <Figure size={14} weight="bold" color={isNew ? 'color-brand-strong' : 'color-text'}>
            {shown}
          </Figure>
          {isNew && current !== null && (
            <Figure size={12} color="color-text-muted" style={{ textDecorationLine: 'line-through' }}>
              {peso(current)}
            </Figure>
          )}
          {margin !== null && (
            <Text size={11.5} weight="semibold" color={margin < 10 ? 'color-danger' : 'color-success'}>
              {margin < 0 ? 'below cost' : `${margin}% margin`}
            </Text>
          )}
        </View>
      </View>
      <Text size={12} weight="semibold" color="color-text-muted">
        {tiers || 'Edit'}
      </Text>
      <ChevronRight size={16} color={colors['color-text-muted']} />
    </Tappable>
  );
}
