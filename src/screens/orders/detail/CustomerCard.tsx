import { useRouter } from 'expo-router';
import { View } from 'react-native';

import type { OrderCreditCheck, OrderCustomer } from '@/client/orders/orders';
import { ActionButton } from '@/kit/controls/ActionButton';
import { RailCard } from '@/kit/detail/RailCard';
import { StackBar } from '@/kit/detail/StackBar';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { Figure } from '@/kit/Figure';
import { linesOf } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { peso } from '@/rules/fmt';

import { creditMeter } from './orderRules';

interface CustomerCardProps {
  customer: OrderCustomer;
  /** For a draft: whether it fits into the customer's credit. */
  credit?: OrderCreditCheck;
  canView: boolean;
}

export function CustomerCard({ customer: { id, name, meta }, credit, canView }: CustomerCardProps) {
  const router = useRouter();
  return (
    <RailCard title="Customer">
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 10, padding: 14 }}>
        <InitialsBadge name={name} />
        <View style={{ flex: 1, minWidth: 0 }}>
          <Text size={13.5} weight="semibold" numberOfLines={linesOf(3)}>
            {name}
          </Text>
          {meta !== '' && (
            <Text size={12} color="color-text-muted" numberOfLines={linesOf(2)}>
              {meta}
            </Text>
          )}
        </View>
        {canView && (
          <ActionButton
            label="View"
            accessibilityLabel={`View ${name}`}
            onPress={() => router.push({ pathname: '/online/customer/[id]', params: { id } })}
          />
        )}
      </View>
      {credit?.applicable && credit.limit > 0 && <Credit credit={credit} />}
    </RailCard>
  );
}

function Credit({ credit }: { credit: OrderCreditCheck }) {
  const colors = useThemeColors();
  const { used, thisOrder, after } = creditMeter(credit);
  const order = colors[credit.allowed ? 'color-brand' : 'color-danger'];
  return (
    <View style={{ gap: 8, padding: 14, paddingTop: 0 }}>
      <Text size={11} weight="semibold" color="color-text-muted">
        Credit
      </Text>
      <StackBar
        label="Credit limit"
        parts={[
          { v: used, c: colors['color-info'] },
          { v: thisOrder, c: order },
          { v: 1 - used - thisOrder, c: 'transparent' },
        ]}
      />
      <MeterRow l="Limit" v={peso(credit.limit)} />
      <MeterRow l="Outstanding A/R" v={peso(credit.outstanding)} dot={colors['color-info']} />
      <MeterRow l="This order" v={peso(credit.orderTotal)} dot={order} />
      <MeterRow strong l="Available after" v={peso(after)} danger={after < 0} />
    </View>
  );
}

interface MeterRowProps {
  l: string;
  v: string;
  dot?: string;
  strong?: boolean;
  danger?: boolean;
}

function MeterRow({ l, v, dot, strong = false, danger = false }: MeterRowProps) {
  return (
    <View accessible style={{ flexDirection: 'row', alignItems: 'center', gap: 7 }}>
      {dot !== undefined && <View style={{ width: 8, height: 8, borderRadius: 4, backgroundColor: dot }} />}
      <Text size={12.5} color="color-text-muted" style={{ flex: 1 }}>
        {l}
      </Text>
      <Figure size={12.5} weight={strong ? 'bold' : 'semibold'} color={danger ? 'color-danger' : undefined}>
        {v}
      </Figure>
    </View>
  );
}
