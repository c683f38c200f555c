import UserX from 'lucide-react-native/icons/user-x';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { Figure } from '@/kit/Figure';
import { filling, wordWidth } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';
import { peso } from '@/rules/fmt';
import { termsLabel } from '@/rules/paymentTerms';
import type { CartCustomer, CartLine } from '@/screens/pos/cart/CartLine';

interface CustomerCardProps {
  customer: CartCustomer;
  lines: readonly CartLine[];
  /** Null without a limit. */
  creditLeft: number | null;
  onRemove: () => void;
}

/** Who is buying, at which prices, and how much more they may owe. */
export function CustomerCard({ customer, lines, creditLeft, onRemove }: CustomerCardProps) {
  const danger = useThemeColor('color-danger');
  const { name, preferredPriceLevelId, paymentTerms } = customer;
  // The names of the levels come from the products, because not every cashier may read the shop's list of levels.
  const level = lines
    .flatMap(({ tiers }) => tiers)
    .find(({ price_level_id: id }) => id === preferredPriceLevelId)?.name;
  const about = [level && `${level} pricing`, termsLabel(paymentTerms)].filter(Boolean).join(' · ');
  return (
    <Card
      style={{
        flexDirection: 'row',
        flexWrap: 'wrap',
        alignItems: 'center',
        justifyContent: 'flex-end',
        gap: 10,
        paddingVertical: 10,
        paddingLeft: 14,
      }}
    >
      <InitialsBadge name={name} />
      <View style={filling(wordWidth(name, 14))}>
        <Text size={14} weight="bold">
          {name}
        </Text>
        {about !== '' && (
          <Text size={12} color="color-text-muted">
            {about}
          </Text>
        )}
      </View>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 10 }}>
        <View accessible style={{ alignItems: 'flex-end' }}>
          <Text size={11} color="color-text-muted">
            Credit left
          </Text>
          <Figure size={13} weight="bold">
            {creditLeft === null ? 'No limit' : peso(creditLeft)}
          </Figure>
        </View>
        <Tappable
          accessibilityLabel="Remove customer"
          onPress={onRemove}
          style={{ width: 44, height: 44, alignItems: 'center', justifyContent: 'center' }}
        >
          <UserX size={18} color={danger} />
        </Tappable>
      </View>
    </Card>
  );
}
