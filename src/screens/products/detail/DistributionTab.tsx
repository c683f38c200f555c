import { View } from 'react-native';

import type { ProductModel } from '@/client/products/products';
import { useProductDistribution } from '@/client/products/useProductStock';
import { Figure } from '@/kit/Figure';
import { DetailCard } from '@/kit/detail/DetailCard';
import { RowBox } from '@/kit/detail/RowBox';
import { Text } from '@/kit/Text';
import { fmt } from '@/rules/fmt';

import { TabContent } from './TabContent';

/** The latest recipients of the product. */
export function DistributionTab({ product: { id, baseUnit } }: { product: ProductModel }) {
  const { data: page, error, refetch } = useProductDistribution(id);
  return (
    <TabContent
      query={{ data: page?.rows, error, refetch }}
      loading="Loading distribution…"
      empty={{ title: 'No distribution records', subtitle: 'Stock sent to customers and branches appears here.' }}
    >
      {(entries) => (
        <DetailCard title="Distribution Records" count={`${fmt.count(page?.total ?? 0)} records`}>
          {entries.map(({ id: key, recipient, ref, lot, qty, at }, index) => (
            <RowBox key={key} last={index === entries.length - 1}>
              <View style={{ flex: 1 }}>
                <Text size={13} weight="semibold">
                  {recipient}
                </Text>
                <Text size={11.5} color="color-text-muted">
                  {[ref, lot && `Lot ${lot}`].filter(Boolean).join(' · ')}
                </Text>
              </View>
              <View style={{ alignItems: 'flex-end' }}>
                <Figure size={13} weight="bold">
                  {`${fmt.qty(qty)} ${baseUnit}`}
                </Figure>
                <Text size={11} color="color-text-muted">
                  {fmt.dateShort(at)}
                </Text>
              </View>
            </RowBox>
          ))}
        </DetailCard>
      )}
    </TabContent>
  );
}
