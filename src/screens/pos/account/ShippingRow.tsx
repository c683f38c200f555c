import { View } from 'react-native';

import { Money } from '@/kit/fields/Money';
import { Text } from '@/kit/Text';

interface ShippingRowProps {
  value: string;
  onChange: (typed: string) => void;
}

/** The delivery fee that is added to the total. */
export function ShippingRow({ value, onChange }: ShippingRowProps) {
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' }}>
      <Text size={13} color="color-text-muted">
        Shipping
      </Text>
      <View style={{ width: 120 }}>
        <Money accessibilityLabel="Shipping" value={value} onChangeText={onChange} />
      </View>
    </View>
  );
}
