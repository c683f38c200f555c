import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';
import { fmt } from '@/rules/fmt';
import type { PosSessionSummary } from '@/rules/records/PosSession';
import { SumRow } from '@/kit/display/SumRow';

/** What a shift has taken in, and how much its drawer should contain. */
export function ShiftSummary({ summary }: { summary: PosSessionSummary | undefined }) {
  const divider = useThemeColor('color-divider');
  if (!summary) {
    return (
      <Card style={{ padding: 14 }}>
        <Text size={13} color="color-text-muted">
          Loading summary…
        </Text>
      </Card>
    );
  }
  const { transaction_count: sales, void_count: voids, cash_expenses: paidOut } = summary;
  return (
    <Card style={{ gap: 8, padding: 14 }}>
      <SumRow label={`Sales (${fmt.count(sales)})`} value={fmt.money(summary.total_sales)} />
      {voids > 0 && (
        <SumRow label={`Voided (${fmt.count(voids)})`} value={`−${fmt.money(summary.void_amount)}`} tone="danger" />
      )}
      {summary.sales_by_method.map(({ type, name, amount }) => (
        <View key={`${type} ${name}`} style={{ paddingLeft: 14 }}>
          <SumRow label={name} value={fmt.money(amount)} tone="muted" />
        </View>
      ))}
      {paidOut > 0 && <SumRow label="Paid out (till expenses)" value={`−${fmt.money(paidOut)}`} tone="danger" />}
      <View style={{ height: 1, backgroundColor: divider }} />
      <SumRow label="Opening cash" value={fmt.money(summary.opening_cash)} />
      <SumRow big label="Expected cash in drawer" value={fmt.money(summary.expected_cash)} />
    </Card>
  );
}
