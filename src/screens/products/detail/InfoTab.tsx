import { useRouter } from 'expo-router';
import { View } from 'react-native';

import { hasPack, type ProductModel, type ProductTier } from '@/client/products/products';
import { chargesVat, userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Figure } from '@/kit/Figure';
import { DetailCard } from '@/kit/detail/DetailCard';
import { FieldGrid } from '@/kit/detail/FieldGrid';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { fmt, peso } from '@/rules/fmt';
import { LevelBadge } from '@/screens/products/LevelBadge';

export function InfoTab({ product }: { product: ProductModel }) {
  const { packUnit, packSize, baseUnit, costPrice, mrp, taxClass, taxRateName, tiers } = product;
  const withVat = useTerminalAuth(({ user }) => chargesVat(user));
  const taxRate = withVat || taxClass !== 'vatable' ? (taxRateName ?? taxClass?.replace('_', ' ') ?? '') : '';
  return (
    <>
      <DetailCard title="Product Details">
        <View style={{ gap: 12, padding: 14 }}>
          <FieldGrid
            fields={[
              { l: 'SKU', v: product.sku ?? '', mono: true },
              { l: 'Barcode', v: product.barcode ?? '', mono: true },
              { l: 'Type', v: product.type },
              { l: 'Category', v: product.categoryName ?? '' },
              { l: 'Tax Rate', v: taxRate },
              { l: 'Cost Price', v: costPrice === null ? '' : peso(costPrice), mono: true },
              { l: 'Selling Price', v: peso(product.sellingPrice), mono: true },
              { l: 'MRP', v: mrp === null ? '' : peso(mrp), mono: true },
              { l: 'Base Unit', v: baseUnit },
              { l: 'Purchase Pack', v: hasPack(product) ? `1 ${packUnit} = ${fmt.qty(packSize)} ${baseUnit}` : '' },
              { l: 'Track Inventory', v: product.isTrackable ? 'Yes' : 'No' },
              { l: 'Track Batches', v: product.trackBatches ? 'Yes' : 'No' },
            ]}
          />
          <View accessible style={{ gap: 2 }}>
            <Text size={10} weight="semibold" color="color-text-muted" style={{ textTransform: 'uppercase' }}>
              Description
            </Text>
            <Text size={13}>{product.description ?? '—'}</Text>
          </View>
        </View>
      </DetailCard>
      {tiers.length > 0 && <PriceLevelsCard tiers={tiers} />}
    </>
  );
}

function PriceLevelsCard({ tiers }: { tiers: readonly ProductTier[] }) {
  const router = useRouter();
  const { user } = useTerminalAuth();
  return (
    <DetailCard
      title="Price Levels"
      right={
        userHasPermission(user, 'pricing.read') && (
          <Tappable accessibilityRole="link" hitSlop={12} onPress={() => router.push('/online/price-levels')}>
            <Text size={12} weight="semibold" color="color-brand-strong">
              Price list ›
            </Text>
          </Tappable>
        )
      }
    >
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8, padding: 14 }}>
        {tiers.map((tier, place) => (
          <TierTile key={tier.levelId} tier={tier} place={place} />
        ))}
      </View>
    </DetailCard>
  );
}

function TierTile({ tier, place }: { tier: ProductTier; place: number }) {
  const colors = useThemeColors();
  const { name, note, isDefault, price } = tier;
  return (
    <View
      accessible
      style={{
        // Android would keep a `flexBasis` in points when the phone is turned.
        width: '47%',
        flexGrow: 1,
        alignItems: 'flex-start',
        gap: 4,
        padding: 10,
        borderRadius: 10,
        borderWidth: 1,
        borderColor: colors[isDefault ? 'color-brand' : 'color-border'],
      }}
    >
      <View style={{ alignSelf: 'stretch', flexDirection: 'row', justifyContent: 'space-between' }}>
        <LevelBadge {...tier} place={place} />
        {isDefault && (
          <Text size={9.5} weight="bold" color="color-brand-strong">
            BASE
          </Text>
        )}
      </View>
      <Text size={13} weight="semibold" numberOfLines={1}>
        {name}
      </Text>
      {note !== null && (
        <Text size={11} color="color-text-muted" numberOfLines={1}>
          {note}
        </Text>
      )}
      <Figure size={14} weight="bold">
        {peso(price)}
      </Figure>
    </View>
  );
}
