import UserPlus from 'lucide-react-native/icons/user-plus';
import { View } from 'react-native';

import type { CustomerSummary } from '@/client/customers/customers';
import { Button } from '@/kit/controls/Button';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { filling, wordWidth } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { peso } from '@/rules/fmt';
import { termsLabel } from '@/rules/paymentTerms';

import { creditPreview } from './orderLine';

interface CustomerBlockProps {
  customer: CustomerSummary | null;
  levelName: string;
  /** What the order comes to. */
  total: number;
  /** One is missing. */
  bad: boolean;
  onOpen: () => void;
}

/** Who the order is for, and what it does to their credit. */
export function CustomerBlock({ customer, levelName, total, bad, onOpen }: CustomerBlockProps) {
  const colors = useThemeColors();
  if (!customer) return <ChooseCustomer bad={bad} onOpen={onOpen} />;
  const terms = termsLabel(customer.paymentTerms);
  return (
    <View
      style={{
        gap: 10,
        padding: 12,
        borderRadius: 12,
        borderWidth: 1,
        borderColor: colors['color-border'],
        backgroundColor: colors['color-surface-muted'],
      }}
    >
      <View
        style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'flex-end', gap: 10 }}
      >
        <InitialsBadge name={customer.name} />
        <View style={[filling(wordWidth(customer.name, 14)), { gap: 2 }]}>
          <Text size={14} weight="bold">
            {customer.name}
          </Text>
          <Text size={12} color="color-text-muted">
            {[`${levelName} prices`, terms].filter(Boolean).join(' · ')}
          </Text>
        </View>
        <Button size="sm" variant="outline" label="Change" accessibilityLabel="Change customer" onPress={onOpen} />
      </View>
      <CreditBar customer={customer} total={total} />
    </View>
  );
}

function ChooseCustomer({ bad, onOpen }: Pick<CustomerBlockProps, 'bad' | 'onOpen'>) {
  const colors = useThemeColors();
  const ink = bad ? 'color-danger' : 'color-text-muted';
  const hint = bad ? 'Choose who this order is for' : 'Sets the price level and credit check';
  return (
    <Tappable
      accessibilityLabel="Choose customer"
      also={[hint]}
      onPress={onOpen}
      style={{
        minHeight: 60,
        flexDirection: 'row',
        alignItems: 'center',
        gap: 12,
        padding: 12,
        borderRadius: 12,
        borderWidth: 1,
        borderStyle: 'dashed',
        borderColor: colors[bad ? 'color-danger' : 'color-border-strong'],
        backgroundColor: bad ? colors['color-danger-soft'] : undefined,
      }}
    >
      <UserPlus size={20} color={colors[ink]} />
      <View style={{ flex: 1 }}>
        <Text size={14} weight="bold">
          Choose customer
        </Text>
        <Text size={12} color={ink}>
          {hint}
        </Text>
      </View>
    </Tappable>
  );
}

const TONES = {
  danger: { bar: 'color-danger', text: 'color-danger' },
  warning: { bar: 'color-warning', text: 'color-warning' },
  ok: { bar: 'color-brand', text: 'color-success' },
} as const;

function CreditBar({ customer, total }: { customer: CustomerSummary; total: number }) {
  const colors = useThemeColors();
  const credit = creditPreview(customer.creditLimit, customer.balance, total);
  if (!credit) return null;
  const { left, after, over, pctBal, pctOrder, tone } = credit;
  const { bar, text } = TONES[tone];
  return (
    <View style={{ gap: 6 }}>
      <View
        aria-hidden
        style={{
          height: 6,
          flexDirection: 'row',
          overflow: 'hidden',
          borderRadius: 3,
          backgroundColor: colors['color-border'],
        }}
      >
        <View style={{ width: `${pctBal}%`, backgroundColor: colors['color-text-subtle'] }} />
        <View style={{ width: `${pctOrder}%`, backgroundColor: colors[bar] }} />
      </View>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: 12 }}>
        <Text size={12} color="color-text-muted">
          {`Credit left ${peso(left)} of ${peso(customer.creditLimit)}`}
        </Text>
        <Text size={12} weight="semibold" color={text}>
          {over ? `Over by ${peso(-after)}` : `${peso(after)} left after`}
        </Text>
      </View>
    </View>
  );
}
