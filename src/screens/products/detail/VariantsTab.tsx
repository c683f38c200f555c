/*
 * Fetches a product's variants by id and lists them in one card, each row with its name, code,
 * prices and an active or inactive pill. TabContent handles loading, failure and an empty list, so
 * the code here draws loaded rows alone.
 */
import { View } from 'react-native';

import type { ProductModel } from '@/client/products/products';
import { useProductVariants } from '@/client/products/useProductStock';
import { Figure } from '@/kit/Figure';
import { DetailCard } from '@/kit/detail/DetailCard';
import { RowBox } from '@/kit/detail/RowBox';
import { Pill } from '@/kit/display/Pill';
import { Text } from '@/kit/Text';
import { counted, peso } from '@/rules/fmt';
import { productCode } from '@/rules/productCode';

import { TabContent } from './TabContent';

export function VariantsTab({ product }: { product: ProductModel }) {
  // The hook sits in a prop but still runs on each render, as React requires. The row function
  // gets at least one variant, so the index test marks exactly one last row: with 3 variants,
  // index 2. A costPrice of null leaves out the cost line, while 0 still prints one, because the
  // test is !== null.
  return (
    <TabContent
      query={useProductVariants(product.id)}
      loading="Loading variants…"
      empty={{ title: 'No variants', subtitle: 'This product is sold as a single item.' }}
    >
      {(variants) => (
        <DetailCard title="Variants" count={counted(variants.length, 'variant')}>
          {variants.map((variant, index) => (
            <RowBox key={variant.id} last={index === variants.length - 1}>
              <View style={{ flex: 1 }}>
                <Text size={13} weight="semibold">
                  {variant.name}
                </Text>
                <Figure size={11.5} color="color-text-muted" style={{ flexShrink: 1 }}>
                  {productCode(variant) ?? '—'}
                </Figure>
              </View>
              <View style={{ alignItems: 'flex-end' }}>
                <Figure size={13} weight="bold">
                  {peso(variant.sellingPrice)}
                </Figure>
                {variant.costPrice !== null && (
                  <Text size={11} color="color-text-muted">
                    {`cost ${peso(variant.costPrice)}`}
                  </Text>
                )}
              </View>
              <Pill tone={variant.isActive ? 'success' : 'muted'} label={variant.isActive ? 'Active' : 'Inactive'} />
            </RowBox>
          ))}
        </DetailCard>
      )}
    </TabContent>
  );
}
