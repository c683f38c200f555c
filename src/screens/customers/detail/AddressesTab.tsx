import { View } from 'react-native';

import type { CustomerAccount } from '@/client/customers/customers';
import { Card } from '@/kit/Card';
import { RowBox } from '@/kit/detail/RowBox';
import { titleCase } from '@/kit/detail/wording';
import { EmptyState } from '@/kit/EmptyState';
import { Text } from '@/kit/Text';

export function AddressesTab({ customer: { addresses } }: { customer: CustomerAccount }) {
  if (addresses.length === 0) return <EmptyState title="No addresses on file." />;
  return (
    <Card>
      {addresses.map(({ id, type, isDefault, lines }, place) => (
        <RowBox key={id} last={place === addresses.length - 1}>
          <View style={{ width: 100, alignSelf: 'flex-start' }}>
            <Text size={13} weight="semibold">
              {titleCase(type)}
            </Text>
            {isDefault && (
              <Text size={11.5} weight="bold" color="color-brand-strong">
                Default
              </Text>
            )}
          </View>
          <View style={{ flex: 1 }}>
            {lines.map((line, index) => (
              <Text key={index} selectable size={13} color={index === 0 ? 'color-text' : 'color-text-muted'}>
                {line}
              </Text>
            ))}
          </View>
        </RowBox>
      ))}
    </Card>
  );
}
