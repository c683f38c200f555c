import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import type { ReactNode } from 'react';
import { View } from 'react-native';

import type { OrderDetail } from '@/client/orders/orders';
import type { ReturnHistory } from '@/client/orders/returnHistory';
import { Card } from '@/kit/Card';
import { ActionButton } from '@/kit/controls/ActionButton';
import { StepTrack } from '@/kit/detail/StepTrack';
import { Note } from '@/kit/display/Note';
import { Pill } from '@/kit/display/Pill';
import { Figure } from '@/kit/Figure';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { counted, fmt, peso } from '@/rules/fmt';
import { isLocalBackend } from '@/rules/activeMode';
import { useGoBack } from '@/shell/useGoBack';

import { orderBadges, orderTrack } from './orderRules';

interface OrderHeadProps {
  order: OrderDetail;
  returns: ReturnHistory | undefined;
  actions: ReactNode;
}

/** Where the order stands. */
export function OrderHead({ order, returns, actions }: OrderHeadProps) {
  const { tablet } = useShellLayout();
  const goBack = useGoBack('/online/orders');
  const { no, orderDate, createdBy, invoice } = order;
  const steps = orderTrack(order);
  // What still waits, or was rejected, has not come back.
  const back = returns?.rows.some(({ approval }) => approval === 'approved')
    ? [counted(returns.count, 'return'), `${peso(returns.value)} returned`]
    : [];
  const about = [`Ordered ${fmt.dateShort(orderDate) || '—'}`, createdBy && `by ${createdBy}`, ...back];
  return (
    <Card style={{ gap: 14, padding: 14 }}>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
        {tablet && <ActionButton iconOnly icon={ChevronLeft} label="Back to Transactions" onPress={goBack} />}
        <View style={{ flex: 1, gap: 3 }}>
          <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
            <Figure selectable size={16} weight="bold" accessibilityRole={tablet ? 'header' : undefined}>
              {no}
            </Figure>
            {orderBadges(order).map((badge) => (
              <Pill key={badge.label} {...badge} />
            ))}
          </View>
          <Text size={12} color="color-text-muted">
            {about.filter(Boolean).join(' · ')}
          </Text>
        </View>
        {actions}
      </View>
      {steps.length > 0 ? (
        <StepTrack steps={steps} />
      ) : (
        <Note tone="danger" text={cancelledText(invoice?.voidReason)} />
      )}
    </Card>
  );
}

function cancelledText(voidReason: string | null = null): string {
  if (!isLocalBackend()) return 'This order was cancelled. It can’t be invoiced or changed.';
  return voidReason === null
    ? 'This order was cancelled. It can’t be changed.'
    : `This order was voided — ${voidReason}. Stock was returned and the charge reversed.`;
}
