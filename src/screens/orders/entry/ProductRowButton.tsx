import { View } from 'react-native';

import { Figure } from '@/kit/Figure';
import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { peso } from '@/rules/fmt';
import type { PosCatalogProduct } from '@/rules/records/PosCatalogProduct';

import type { ProductRow } from './productRows';

interface ProductRowButtonProps {
  row: ProductRow;
  compact?: boolean;
  onPick: (product: PosCatalogProduct) => void;
}

export function ProductRowButton({ row, compact = false, onPick }: ProductRowButtonProps) {
  const colors = useThemeColors();
  const { p, out, meta, price, onLine } = row;
  return (
    <Tappable
      repeats
      disabled={out}
      onPress={() => onPick(p)}
      style={{
        minHeight: compact ? 48 : 60,
        flexDirection: 'row',
        alignItems: 'center',
        gap: 10,
        paddingVertical: 6,
        paddingHorizontal: compact ? 12 : 2,
        borderBottomWidth: 1,
        borderBottomColor: colors['color-divider'],
      }}
    >
      <View style={{ flex: 1 }}>
        <Text size={13.5} weight="semibold" numberOfLines={linesOf(2)}>
          {p.name}
        </Text>
        <Text size={11.5} color={out ? 'color-danger' : 'color-text-muted'}>
          {meta}
        </Text>
      </View>
      <View style={{ alignItems: 'flex-end' }}>
        <Figure size={13.5} weight="semibold">
          {peso(price)}
        </Figure>
        {onLine > 0 && (
          <Text size={11.5} weight="semibold" color="color-brand-strong">
            {`On line ${onLine}`}
          </Text>
        )}
      </View>
    </Tappable>
  );
}
