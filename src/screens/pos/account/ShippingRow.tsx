import { View } from 'react-native';

import { columnWidth } from '@/kit/detail/tableColumn';
import { Money } from '@/kit/fields/Money';
import { Text } from '@/kit/Text';

interface ShippingRowProps {
  value: string;
  onChange: (typed: string) => void;
}

/** The delivery fee that is added to the total. */
export function ShippingRow({ value, onChange }: ShippingRowProps) {
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 10 }}>
      <Text size={13} color="color-text-muted">
        Shipping
      </Text>
      <View style={{ flexShrink: 1, width: columnWidth(120) }}>
        <Money accessibilityLabel="Shipping" value={value} onChangeText={onChange} />
      </View>
    </View>
  );
}
